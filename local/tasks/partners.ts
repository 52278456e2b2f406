import { randomBytes, randomInt } from 'node:crypto';
import type { Account } from '@/local/accounts/accounts';
import type { Migration, Store } from '@/local/store/database';

export const partnerMigrations: Migration[] = [
  {
    name: 'accounts at X and Kaito',
    sql: `
      CREATE TABLE x_accounts (account INTEGER PRIMARY KEY, handle TEXT NOT NULL UNIQUE COLLATE NOCASE);
      CREATE TABLE x_requests (state TEXT PRIMARY KEY, account INTEGER NOT NULL, expiresAt INTEGER NOT NULL);
      CREATE TABLE kaito_codes (account INTEGER PRIMARY KEY, code TEXT NOT NULL UNIQUE, expiresAt INTEGER NOT NULL);
      CREATE TABLE kaito_accounts (account INTEGER PRIMARY KEY);
    `,
  },
  {
    name: 'several Kaito codes for each account',
    sql: `
      DROP TABLE kaito_codes;
      CREATE TABLE kaito_codes (code TEXT PRIMARY KEY, account INTEGER NOT NULL, expiresAt INTEGER NOT NULL);
    `,
  },
];

const X_REQUEST_MS = 10 * 60_000;
const KAITO_CODE_S = 600;
/** Of each account; older ones end early. */
const MOST_KAITO_CODES = 5;
/** The letters of codes, without those that look alike. */
const LETTERS = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789';

/** The accounts at X and Kaito that people have linked. */
export function createPartners(store: Store) {
  const has = (table: 'x_accounts' | 'kaito_accounts', { id }: Account) =>
    !!store.get(`SELECT 1 AS found FROM ${table} WHERE account = ?`, id);
  return {
    hasX: (account: Account) => has('x_accounts', account),
    hasKaito: (account: Account) => has('kaito_accounts', account),

    /** Begins to link an X account; the random state is known only to the page that answers. */
    createXRequest(account: Account): string {
      const state = randomBytes(16).toString('hex');
      store.run('DELETE FROM x_requests WHERE expiresAt <= ?', Date.now());
      store.run(
        'INSERT INTO x_requests VALUES (?, ?, ?)',
        state,
        account.id,
        Date.now() + X_REQUEST_MS,
      );
      return state;
    },
    /** Links an X account; returns why that failed, or undefined. */
    finishXRequest: (state: string, handle: string): string | undefined =>
      store.transaction(() => {
        const request = store.get<{ account: number; expiresAt: number }>(
          'SELECT * FROM x_requests WHERE state = ?',
          state,
        );
        store.run('DELETE FROM x_requests WHERE state = ?', state);
        if (!request || request.expiresAt <= Date.now()) return 'This request has expired';
        const { changes } = store.run(
          'INSERT OR IGNORE INTO x_accounts VALUES (?, ?)',
          request.account,
          handle,
        );
        return changes > 0 ? undefined : 'This X account belongs to another Vorna account';
      }),

    /** Earlier codes stay valid: somebody may have copied one, and the app makes a new one at each look at its page. */
    createKaitoCode(account: Account) {
      const letters = Array.from({ length: 8 }, () => LETTERS[randomInt(LETTERS.length)]);
      const code = letters.join('');
      const expiresAt = Date.now() + KAITO_CODE_S * 1000;
      store.run('DELETE FROM kaito_codes WHERE expiresAt <= ?', Date.now());
      store.run('INSERT INTO kaito_codes VALUES (?, ?, ?)', code, account.id, expiresAt);
      store.run(
        `DELETE FROM kaito_codes WHERE rowid IN
          (SELECT rowid FROM kaito_codes WHERE account = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?)`,
        account.id,
        MOST_KAITO_CODES,
      );
      return { code, ttlSec: KAITO_CODE_S, expiresAt: new Date(expiresAt).toISOString() };
    },
    /** False for a code that is wrong, used or too old. */
    useKaitoCode: (code: string): boolean =>
      store.transaction(() => {
        const found = store.get<{ account: number }>(
          'SELECT account FROM kaito_codes WHERE code = ? AND expiresAt > ?',
          code,
          Date.now(),
        );
        if (!found) return false;
        store.run('DELETE FROM kaito_codes WHERE code = ?', code);
        store.run('INSERT OR IGNORE INTO kaito_accounts VALUES (?)', found.account);
        return true;
      }),
  };
}
