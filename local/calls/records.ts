import type { Migration, Store } from '@/local/store/database';

export const callMigrations: Migration[] = [
  {
    name: 'calls',
    sql: `
      CREATE TABLE calls (
        id TEXT PRIMARY KEY, caller TEXT NOT NULL, callee TEXT NOT NULL, mediaType TEXT NOT NULL,
        status TEXT NOT NULL, startedAt INTEGER NOT NULL, answeredAt INTEGER, endedAt INTEGER
      );
      CREATE INDEX calls_by_end ON calls (endedAt);
    `,
  },
  {
    name: 'calls: who has rung for whom',
    sql: 'CREATE INDEX calls_by_callee ON calls (callee, startedAt)',
  },
];

export type Ending = 'rejected' | 'cancelled' | 'timeout' | 'ended' | 'busy';

export interface Call {
  id: string;
  /** The IM user ids of both. */
  caller: string;
  callee: string;
  mediaType: 'audio' | 'video';
  status: 'ringing' | 'active' | Ending;
  startedAt: number;
  answeredAt: number | null;
  endedAt: number | null;
}

export function createCallRecords(store: Store) {
  return {
    add(call: Call) {
      const { id, caller, callee, mediaType, status, startedAt, endedAt } = call;
      store.run(
        'INSERT INTO calls VALUES (?, ?, ?, ?, ?, ?, NULL, ?)',
        ...[id, caller, callee, mediaType, status, startedAt, endedAt],
      );
    },
    find: (id: string) => store.get<Call>('SELECT * FROM calls WHERE id = ?', id),
    /** Calls to this person since then that they have not answered. */
    unansweredBy: (callee: string, since: number) =>
      store.all<Call>(
        'SELECT * FROM calls WHERE callee = ? AND startedAt > ? AND answeredAt IS NULL',
        ...[callee, since],
      ),
    /** Whether somebody has ever called the other one, or answered them. */
    hasTalkedTo: (user: string, other: string) =>
      !!store.get(
        `SELECT 1 FROM calls WHERE (callee = ?2 AND caller = ?1)
           OR (callee = ?1 AND caller = ?2 AND answeredAt IS NOT NULL)`,
        ...[user, other],
      ),
    /** Calls that ring or are active. */
    live: () => store.all<Call>('SELECT * FROM calls WHERE endedAt IS NULL'),
    change({ id, status, answeredAt, endedAt }: Call) {
      store.run(
        'UPDATE calls SET status = ?, answeredAt = ?, endedAt = ? WHERE id = ?',
        ...[status, answeredAt, endedAt, id],
      );
    },
  };
}

export type CallRecords = ReturnType<typeof createCallRecords>;
