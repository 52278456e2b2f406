import { createHash, randomBytes } from 'node:crypto';
import type { Migration, Store } from '@/local/store/database';
import type { Account, Accounts } from './accounts';
import { isPassword, type Caller } from './passwords';

export const sessionMigrations: Migration[] = [
  {
    name: 'sessions',
    sql: `
      CREATE TABLE passwords (account INTEGER PRIMARY KEY, hash TEXT NOT NULL);
      CREATE TABLE sessions (
        tokenHash TEXT PRIMARY KEY,
        account INTEGER NOT NULL,
        expiresAt INTEGER NOT NULL
      ) WITHOUT ROWID;
      CREATE INDEX sessions_by_account ON sessions (account);
    `,
  },
  {
    name: 'sessions: devices on which somebody has signed in',
    sql: `
      CREATE TABLE known_devices (
        account INTEGER NOT NULL,
        deviceHash TEXT NOT NULL,
        PRIMARY KEY (account, deviceHash)
      ) WITHOUT ROWID;
    `,
  },
];

/** Known devices of one account, so that nobody fills the store with invented ones. */
const MOST_DEVICES = 50;
const MOST_SESSIONS = 200;
const LIFETIME_MS = 30 * 24 * 3600 * 1000;
// A token is long and random, so a plain hash keeps it safe in the store.
const hashOf = (token: string) => createHash('sha256').update(token).digest('hex');

export type Sessions = ReturnType<typeof createSessions>;

/** The access tokens, passwords and known devices of accounts. */
export function createSessions(store: Store, accounts: Accounts) {
  const find = (token: string) =>
    store.get<{ account: number; expiresAt: number }>(
      'SELECT account, expiresAt FROM sessions WHERE tokenHash = ? AND expiresAt > ?',
      hashOf(token),
      Date.now(),
    );
  const listeners = new Set<(account: Account) => void>();
  return {
    begin(account: Account, lifetimeMs = LIFETIME_MS): string {
      const token = randomBytes(32).toString('base64url');
      const expiresAt = Date.now() + lifetimeMs;
      store.run('INSERT INTO sessions VALUES (?, ?, ?)', hashOf(token), account.id, expiresAt);
      store.run(
        `DELETE FROM sessions WHERE account = ?1 AND tokenHash IN (
           SELECT tokenHash FROM sessions WHERE account = ?1 ORDER BY expiresAt DESC LIMIT -1 OFFSET ?2)`,
        ...[account.id, MOST_SESSIONS],
      );
      return token;
    },
    accountOf(token: string): Account | undefined {
      const session = find(token);
      return session && accounts.byId(session.account);
    },
    /** The time until the session of this token ends; 0 when it is over. */
    secondsLeft: (token: string) =>
      Math.max(0, Math.floor(((find(token)?.expiresAt ?? 0) - Date.now()) / 1000)),

    rememberDevice: (account: Account, device: string) =>
      void store.run(
        `INSERT OR IGNORE INTO known_devices SELECT ?1, ?2
         WHERE (SELECT count(*) FROM known_devices WHERE account = ?1) < ${MOST_DEVICES}`,
        account.id,
        hashOf(device),
      ),
    isKnownDevice: (account: Account | undefined, device: string) =>
      !!account &&
      !!store.get(
        'SELECT 1 AS found FROM known_devices WHERE account = ? AND deviceHash = ?',
        account.id,
        hashOf(device),
      ),
    endAll(account: Account) {
      store.run('DELETE FROM sessions WHERE account = ?', account.id);
      for (const hear of listeners) hear(account);
    },
    /** For what nobody can go on with once none of their phones is signed in. */
    onAllEnded(hear: (account: Account) => void): () => void {
      listeners.add(hear);
      return () => void listeners.delete(hear);
    },
    forget(account: Account) {
      this.endAll(account);
      store.run('DELETE FROM passwords WHERE account = ?', account.id);
      store.run('DELETE FROM known_devices WHERE account = ?', account.id);
    },

    /** Takes a `hash` made beforehand by `hashPassword`, so that a transaction can store it with a new account. */
    setPassword: (account: Account, hash: string) =>
      void store.run(
        'INSERT INTO passwords VALUES (?, ?) ON CONFLICT DO UPDATE SET hash = excluded.hash',
        account.id,
        hash,
      ),
    async isPassword(account: Account | undefined, password: string, caller: Caller) {
      const known =
        account &&
        store.get<{ hash: string }>('SELECT hash FROM passwords WHERE account = ?', account.id);
      // An unknown address takes as long as a wrong password.
      const errand = known ? 'signIn' : 'guess';
      return isPassword(password, known?.hash ?? `00:${'00'.repeat(32)}`, { ...caller, errand });
    },
  };
}
