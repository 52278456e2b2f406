import { FOREVER, type Account } from '@/local/accounts/accounts';
import { createPosts } from '@/local/discover/posts';
import { createFollows } from '@/local/discover/follows';
import type { LocalContext } from '@/local/service';
import type { Migration } from '@/local/store/database';

const DAY_MS = 24 * 3_600_000;

/** Days; those without an end last until somebody lifts them. */
const DAYS = {
  warning: null,
  hide_content: null,
  mute_3d: 3,
  mute_7d: 7,
  ban_30d: 30,
  ban_permanent: null,
} as const;
export type Penalty = keyof typeof DAYS;
export const PENALTIES = Object.keys(DAYS) as [Penalty, ...Penalty[]];

export const isBan = (penalty: Penalty): boolean => penalty.startsWith('ban_');
const isMute = (penalty: Penalty): boolean => penalty.startsWith('mute_');

export const violationMigrations: readonly Migration[] = [
  {
    name: 'violations',
    sql: `
      CREATE TABLE violations (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        account INTEGER NOT NULL,
        penalty TEXT NOT NULL,
        reason TEXT NOT NULL,
        report INTEGER,
        post TEXT,
        at INTEGER NOT NULL,
        revokedAt INTEGER
      );
      CREATE INDEX violations_of ON violations (account, id);
    `,
  },
];

export interface Violation {
  id: number;
  account: number;
  penalty: Penalty;
  reason: string;
  report: number | null;
  post: string | null;
  at: number;
  revokedAt: number | null;
}

const endOf = ({ penalty, at }: Violation) => {
  const days = DAYS[penalty];
  return days === null ? FOREVER : at + days * DAY_MS;
};
/** The end of the time for an appeal: longer for bans, since people who are locked out need to find the way. */
export const appealableUntil = ({ penalty, at }: Violation): number =>
  at + (isBan(penalty) ? 180 : 7) * DAY_MS;

export type Penalties = ReturnType<typeof createPenalties>;

/** Penalties, and their effect on accounts and posts: mutes, bans and hidden posts. */
export function createPenalties({ store, accounts }: Pick<LocalContext, 'store' | 'accounts'>) {
  const posts = createPosts(store, createFollows(store, accounts));
  const find = (id: number) => store.get<Violation>('SELECT * FROM violations WHERE id = ?', id);
  /** The penalties of an account without revoked ones, the newest first. */
  const of = ({ id }: Account) =>
    store.all<Violation>(
      'SELECT * FROM violations WHERE account = ? AND revokedAt IS NULL ORDER BY id DESC',
      id,
    );

  /** Applies the penalties of one kind. The longest counts; others may remain when one is revoked. */
  function enforce(account: Account, { penalty, post }: Violation) {
    const inForce = (isOfKind: (penalty: Penalty) => boolean) =>
      Math.max(
        0,
        ...of(account)
          .filter((violation) => isOfKind(violation.penalty))
          .map(endOf)
          .filter((end) => end > Date.now()),
      ) || null;
    if (isMute(penalty)) accounts.update(account.id, { mutedUntil: inForce(isMute) });
    if (isBan(penalty)) {
      const suspendedUntil = inForce(isBan);
      const status = suspendedUntil === null ? 'active' : 'suspended';
      accounts.update(account.id, { status, suspendedUntil });
    }
    if (penalty === 'hide_content' && post) {
      const isHidden = of(account).some((other) => other.post === post);
      if (isHidden) posts.hide(post);
      else posts.showAgain(post);
    }
  }

  return {
    find,
    of,
    posts,
    add(
      account: Account,
      violation: Pick<Violation, 'penalty' | 'reason'> & Partial<Violation>,
    ): Violation {
      const { id = null, penalty, reason, report = null, post = null, at = Date.now() } = violation;
      const { lastInsertRowid } = store.run(
        `INSERT INTO violations (id, account, penalty, reason, report, post, at)
         VALUES (?, ?, ?, ?, ?, ?, ?)`,
        id,
        account.id,
        penalty,
        reason,
        report,
        post,
        at,
      );
      const added = find(lastInsertRowid);
      if (!added) throw new Error('The violation was not kept');
      enforce(account, added);
      return added;
    },
    revoke(violation: Violation) {
      store.run('UPDATE violations SET revokedAt = ? WHERE id = ?', Date.now(), violation.id);
      const account = accounts.byId(violation.account);
      if (account && account.status !== 'deleted') enforce(account, violation);
    },
  };
}
