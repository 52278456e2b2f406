import { randomInt } from 'node:crypto';
import type { Account, Accounts } from '@/local/accounts/accounts';
import type { Sessions } from '@/local/accounts/sessions';
import { Refusal } from '@/local/api/answers';
import type { Migration, Store } from '@/local/store/database';
import { isNew } from './newbies';
import type { Page } from './points';
import { decimalOf, MILLION, type Asset, type Tokens } from './tokens';

export const inviteMigrations: Migration[] = [
  {
    name: 'invites and sign-in points',
    sql: `
      CREATE TABLE invites (invitee INTEGER PRIMARY KEY, inviter INTEGER NOT NULL, boundAt INTEGER NOT NULL);
      CREATE INDEX invites_by_inviter ON invites (inviter);
      CREATE TABLE sign_in_points (account INTEGER NOT NULL, day TEXT NOT NULL, PRIMARY KEY (account, day));
    `,
  },
  {
    name: 'invites: what follows',
    sql: `
      DROP TABLE sign_in_points;
      ALTER TABLE invites ADD COLUMN device TEXT;
      ALTER TABLE invites ADD COLUMN validAt INTEGER;
      CREATE TABLE draws (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        account INTEGER NOT NULL,
        invitee INTEGER NOT NULL UNIQUE,
        createdAt INTEGER NOT NULL,
        usedAt INTEGER,
        press TEXT,
        asset TEXT,
        amount INTEGER,
        UNIQUE (account, press)
      );
    `,
  },
  { name: 'invites: from where', sql: 'ALTER TABLE invites ADD COLUMN address TEXT' },
];

/** How many friends one person can invite from one network address, in a minute and in a week: a party may share it. */
const MOST_FROM_ADDRESS = [
  { most: 3, withinMs: 60_000 },
  { most: 100, withinMs: 7 * 24 * 3_600_000 },
];

/** USDT for the first, third, fifth and tenth valid invite. */
const TIERS: Partial<Record<number, number>> = { 1: 1, 3: 3, 5: 5, 10: 10 };

/** The prizes of a draw, with their weights. */
const PRIZES: readonly [asset: Asset, amount: number, weight: number][] = [
  ['VORNA', 5, 40],
  ['VORNA', 20, 25],
  ['USDT', 0.5, 20],
  ['USDT', 1, 10],
  ['USDT', 5, 4],
  ['USDT', 20, 1],
];

function drawPrize() {
  let at = randomInt(PRIZES.reduce((sum, [, , weight]) => sum + weight, 0));
  for (const [asset, amount, weight] of PRIZES) {
    if (at < weight) return { asset, amount: amount * MILLION };
    at -= weight;
  }
  throw new Error('A draw missed all prizes');
}

type Invalid =
  | 'missing_code'
  | 'invalid_code'
  | 'self_invite'
  | 'existing_user'
  | 'same_device_as_inviter'
  | 'same_device'
  | 'same_ip_limit';
export type BindAnswer =
  { status: 'bound' } | { status: 'invalid'; invalidReason?: Invalid; alreadyBound?: true };

interface Invite {
  invitee: number;
  inviter: number;
  boundAt: number;
  validAt: number | null;
}
interface Draw {
  id: number;
  createdAt: number;
  usedAt: number | null;
  asset: Asset | null;
  amount: number | null;
}

/** The code that a person gives to friends: the beginning of their id, which is random. */
const inviteCodeOf = ({ imUserId }: Account): string => imUserId.slice(0, 8).toUpperCase();

/** Invited friends, and the draws that they earn. */
export function createInvites(
  store: Store,
  accounts: Accounts,
  sessions: Sessions,
  tokens: Tokens,
  isNewcomer: (account: Account) => boolean,
) {
  const find = (sql: string, id: number | string) =>
    store.all<Invite>(`SELECT * FROM invites WHERE ${sql}`, id);
  const open = 'FROM draws WHERE account = ? AND usedAt IS NULL';

  return {
    bind: (
      invitee: Account,
      sentCode: string,
      { device, address }: { device: string; address: string },
    ): BindAnswer =>
      store.transaction(() => {
        const refuse = (invalidReason: Invalid) => ({ status: 'invalid', invalidReason }) as const;
        const code = sentCode.trim().toUpperCase();
        if (!code) return refuse('missing_code');
        if (find('invitee = ?', invitee.id).length > 0) {
          return { status: 'invalid', alreadyBound: true };
        }
        const inviter = store.get<Account>(
          `SELECT * FROM accounts WHERE substr(imUserId, 1, 8) = ? AND status = 'active'`,
          code.toLowerCase(),
        );
        if (!inviter) return refuse('invalid_code');
        if (inviter.id === invitee.id) return refuse('self_invite');
        if (!isNew(invitee)) {
          throw new Refusal(400, [
            'An invite code counts in your first 7 days on Vorna',
            '邀请码仅可在注册后 7 天内使用',
          ]);
        }
        if (!isNewcomer(invitee)) return refuse('existing_user');
        if (find('invitee = ?', inviter.id)[0]?.inviter === invitee.id) {
          throw new Refusal(400, [
            "You invited this friend yourself, so you can't use their code",
            '对方是你邀请来的，你不能再使用对方的邀请码',
          ]);
        }
        if (sessions.isKnownDevice(inviter, device)) return refuse('same_device_as_inviter');
        if (find('device = ?', device).length > 0) return refuse('same_device');
        const isCrowd = MOST_FROM_ADDRESS.some(({ most, withinMs }) => {
          const sql = 'SELECT 1 FROM invites WHERE inviter = ? AND address = ? AND boundAt > ?';
          return store.all(sql, inviter.id, address, Date.now() - withinMs).length >= most;
        });
        if (isCrowd) return refuse('same_ip_limit');
        store.run(
          'INSERT INTO invites (invitee, inviter, boundAt, device, address) VALUES (?, ?, ?, ?, ?)',
          invitee.id,
          inviter.id,
          Date.now(),
          device,
          address,
        );
        return { status: 'bound' };
      }),

    /** Makes the invite valid when the friend has done all newbie tasks. */
    validate(invitee: Account) {
      const sql = 'UPDATE invites SET validAt = ? WHERE invitee = ? AND validAt IS NULL';
      if (store.run(sql, Date.now(), invitee.id).changes === 0) return;
      const [invite] = find('invitee = ?', invitee.id);
      if (!invite) return;
      const { inviter } = invite;
      const create = 'INSERT INTO draws (account, invitee, createdAt) VALUES (?, ?, ?)';
      store.run(create, inviter, invitee.id, Date.now());
      const valid = find('inviter = ? AND validAt IS NOT NULL', inviter).length;
      const tier = TIERS[valid];
      if (tier) tokens.addEntry(inviter, 'invite_tier', String(valid), 'USDT', tier * MILLION);
    },

    drawsLeft: (account: Account) =>
      store.get<{ count: number }>(`SELECT count(*) AS count ${open}`, account.id)?.count ?? 0,

    state(account: Account) {
      const relations = find('inviter = ? ORDER BY boundAt DESC', account.id);
      return {
        code: inviteCodeOf(account),
        effectiveCount: relations.filter(({ validAt }) => validAt !== null).length,
        availableLotteryChances: this.drawsLeft(account),
        relations: relations.map(({ invitee: id, boundAt, validAt }) => {
          const invitee = accounts.byId(id);
          const isLost = !invitee || invitee.status === 'deleted' || !isNewcomer(invitee);
          return {
            inviteeId: invitee?.imUserId ?? String(id),
            registeredAt: new Date(boundAt).toISOString(),
            status: validAt !== null ? 'effective' : isLost ? 'invalid' : 'registered',
          };
        }),
      };
    },

    /** Draws a prize. A request that is repeated with its key, as after a lost answer, gets the same one. */
    draw: (account: Account, idempotencyKey: string) =>
      store.transaction(() => {
        const known = store.get<Draw>(
          'SELECT * FROM draws WHERE account = ? AND press = ?',
          account.id,
          idempotencyKey,
        );
        if (known?.asset) return { amount: decimalOf(known.amount ?? 0), asset: known.asset };
        const draw = store.get<Draw>(`SELECT * ${open} ORDER BY id LIMIT 1`, account.id);
        if (!draw) {
          throw new Refusal(400, [
            'No draws left. Invite friends first',
            '暂无抽奖次数，先去邀请好友吧',
          ]);
        }
        const { asset, amount } = drawPrize();
        store.run(
          'UPDATE draws SET usedAt = ?, press = ?, asset = ?, amount = ? WHERE id = ?',
          Date.now(),
          idempotencyKey,
          asset,
          amount,
          draw.id,
        );
        tokens.addEntry(account.id, 'lottery', String(draw.id), asset, amount);
        return { amount: decimalOf(amount), asset };
      }),
    draws: (account: Account, { page, limit }: Page) =>
      store
        .all<Draw>(
          'SELECT * FROM draws WHERE account = ? ORDER BY coalesce(usedAt, createdAt) DESC LIMIT ? OFFSET ?',
          account.id,
          limit,
          (page - 1) * limit,
        )
        .map(({ id, usedAt, createdAt }) => ({
          id,
          status: usedAt === null ? 'available' : 'used',
          usedAt: usedAt && new Date(usedAt).toISOString(),
          createdAt: new Date(createdAt).toISOString(),
        })),
  };
}
