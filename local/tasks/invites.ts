import type { Account } from '@/local/accounts/accounts';
import type { Migration, Store } from '@/local/store/database';

export const inviteMigrations: Migration[] = [
  {
    name: 'invites and sign-in points',
    sql: `
      CREATE TABLE invites (invitee INTEGER PRIMARY KEY, inviter INTEGER NOT NULL, boundAt INTEGER NOT NULL);
      CREATE INDEX invites_by_inviter ON invites (inviter);
      CREATE TABLE sign_in_points (account INTEGER NOT NULL, day TEXT NOT NULL, PRIMARY KEY (account, day));
    `,
  },
];

/** So long after signing up somebody can still name the friend who invited them. */
const NEW_MS = 7 * 24 * 3600 * 1000;

type Invalid = 'missing_code' | 'invalid_code' | 'self_invite' | 'existing_user';
export type BindAnswer =
  { status: 'bound' } | { status: 'invalid'; invalidReason?: Invalid; alreadyBound?: true };

/** The code that a person gives to friends: the beginning of their id, which is random. */
export const inviteCodeOf = ({ imUserId }: Account): string => imUserId.slice(0, 8).toUpperCase();

const day = new Intl.DateTimeFormat('en-CA', { timeZone: 'Asia/Shanghai' });

export function createInvites(store: Store) {
  return {
    bind(invitee: Account, sentCode: string): BindAnswer {
      const refuse = (invalidReason: Invalid) => ({ status: 'invalid', invalidReason }) as const;
      const code = sentCode.trim().toUpperCase();
      if (!code) return refuse('missing_code');
      if (store.get('SELECT 1 FROM invites WHERE invitee = ?', invitee.id)) {
        return { status: 'invalid', alreadyBound: true };
      }
      const inviter = store.get<Account>(
        `SELECT * FROM accounts WHERE substr(imUserId, 1, 8) = ? AND status = 'active'`,
        code.toLowerCase(),
      );
      if (!inviter) return refuse('invalid_code');
      if (inviter.id === invitee.id) return refuse('self_invite');
      if (Date.now() - invitee.createdAt > NEW_MS) return refuse('existing_user');
      store.run('INSERT INTO invites VALUES (?, ?, ?)', invitee.id, inviter.id, Date.now());
      return { status: 'bound' };
    },
    /** False when the day's points were claimed before. */
    claimSignIn(account: Account): boolean {
      const today = day.format(Date.now());
      const { changes } = store.run(
        'INSERT OR IGNORE INTO sign_in_points VALUES (?, ?)',
        account.id,
        today,
      );
      return changes > 0;
    },
  };
}
