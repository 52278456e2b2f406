import type { FastifyRequest } from 'fastify';
import type { Migration, Store } from '@/local/store/database';
import type { Account } from './accounts';
import { deviceOf } from './devices';

export const arrivalMigrations: Migration[] = [
  {
    name: 'accounts: where newcomers come from',
    sql: `
      CREATE TABLE arrivals (account INTEGER PRIMARY KEY, address TEXT NOT NULL, at INTEGER NOT NULL);
      CREATE INDEX arrivals_by_address ON arrivals (address, at);
      CREATE INDEX arrivals_by_time ON arrivals (at);
    `,
  },
];

const DAY_MS = 24 * 3_600_000;
/** Sign-ups from one address within a minute: friends at one table, but no script. */
const MOST_TOGETHER = 5;

export type Arrivals = ReturnType<typeof createArrivals>;

/**
 * Recognises accounts that one person makes in bulk. The address alone says little: behind a proxy everybody has the
 * same.
 */
export function createArrivals(store: Store) {
  return {
    note(account: Account, request: FastifyRequest): void {
      store.run('DELETE FROM arrivals WHERE at < ?', Date.now() - 2 * DAY_MS);
      if (!deviceOf(request)) return;
      const sql = 'INSERT OR REPLACE INTO arrivals VALUES (?, ?, ?)';
      store.run(sql, account.id, request.ip, Date.now());
    },
    /**
     * Whether an account signed up without a device fingerprint, or together with many others. Also true after two
     * days, when the record of its sign-up is deleted.
     */
    isInCrowd: (account: Account): boolean =>
      (store.get<{ count: number }>(
        `SELECT count(*) AS count FROM arrivals own JOIN arrivals other
           ON other.address = own.address AND other.at BETWEEN own.at - 30000 AND own.at + 30000
         WHERE own.account = ?`,
        account.id,
      )?.count || Infinity) > MOST_TOGETHER,
  };
}
