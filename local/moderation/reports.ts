import type { Migration, Store } from '@/local/store/database';

export const reportMigrations: readonly Migration[] = [
  {
    name: 'reports',
    sql: `
      CREATE TABLE reports (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        reporter TEXT NOT NULL,
        target TEXT NOT NULL,
        at INTEGER NOT NULL,
        report TEXT NOT NULL
      );
    `,
  },
];

const MOST_SHOWN = 200;

export function createReports(store: Store) {
  return {
    add(reporter: string, report: { targetImUserId: string }): number {
      const { lastInsertRowid } = store.run(
        'INSERT INTO reports (reporter, target, at, report) VALUES (?, ?, ?, ?)',
        reporter,
        report.targetImUserId,
        Date.now(),
        JSON.stringify(report),
      );
      return lastInsertRowid;
    },
    /** The newest first. */
    newest(): object[] {
      const sql = 'SELECT id, reporter, at, report FROM reports ORDER BY id DESC LIMIT ?';
      return store
        .all<{ id: number; reporter: string; at: number; report: string }>(sql, MOST_SHOWN)
        .map(({ report, ...row }) => ({ ...row, ...(JSON.parse(report) as object) }));
    },
  };
}
