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
  {
    name: 'reports under review',
    sql: `
      ALTER TABLE reports ADD COLUMN subject TEXT NOT NULL DEFAULT '';
      ALTER TABLE reports ADD COLUMN outcome TEXT;
      CREATE INDEX reports_of ON reports (reporter, subject);
    `,
  },
];

const MOST_SHOWN = 200;

export interface Report {
  targetImUserId: string;
  reason: string;
  source?: 'block';
  targetType: 'user' | 'live_room' | 'post';
  liveId?: string;
  targetPostId?: string;
}

/** A key for the reported person, live or post, the same for all reporters. A block has a key of its own. */
function subjectOf({ targetType, source, targetImUserId, liveId, targetPostId }: Report): string {
  const ids = { user: targetImUserId, live_room: liveId, post: targetPostId };
  return `${source ?? targetType}:${ids[targetType] || targetImUserId}`;
}

export interface FiledReport extends Report {
  id: number;
  reporter: string;
  at: number;
  outcome: 'actioned' | 'dismissed' | null;
}

type Row = Pick<FiledReport, 'id' | 'reporter' | 'at' | 'outcome'> & { report: string };
const filed = ({ report, ...row }: Row): FiledReport => ({
  ...row,
  ...(JSON.parse(report) as Report),
});
const COLUMNS = 'id, reporter, at, outcome, report';

export type Reports = ReturnType<typeof createReports>;

export function createReports(store: Store) {
  return {
    /** Adds a report, or returns the reporter's earlier one about the same, if that is still under review. */
    add(reporter: string, report: Report): { id: number; deduped: boolean } {
      const subject = subjectOf(report);
      const open = store.get<{ id: number }>(
        'SELECT id FROM reports WHERE reporter = ? AND subject = ? AND outcome IS NULL',
        reporter,
        subject,
      );
      if (open) return { id: open.id, deduped: true };
      const { lastInsertRowid } = store.run(
        'INSERT INTO reports (reporter, target, at, subject, report) VALUES (?, ?, ?, ?, ?)',
        reporter,
        report.targetImUserId,
        Date.now(),
        subject,
        JSON.stringify(report),
      );
      return { id: lastInsertRowid, deduped: false };
    },
    find(id: number): FiledReport | undefined {
      const row = store.get<Row>(`SELECT ${COLUMNS} FROM reports WHERE id = ?`, id);
      return row && filed(row);
    },
    close(id: number, outcome: 'actioned' | 'dismissed'): void {
      store.run('UPDATE reports SET outcome = ? WHERE id = ?', outcome, id);
    },
    /** The newest first. */
    newest: (): FiledReport[] =>
      store
        .all<Row>(`SELECT ${COLUMNS} FROM reports ORDER BY id DESC LIMIT ?`, MOST_SHOWN)
        .map(filed),
  };
}
