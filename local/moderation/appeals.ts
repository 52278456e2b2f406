import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import type { Migration, Store } from '@/local/store/database';
import { isoTime } from '@/local/api/isoTime';
import { appealableUntil, isBan, type Penalties, type Violation } from './penalties';

export const appealMigrations: readonly Migration[] = [
  {
    name: 'appeals',
    sql: `
      CREATE TABLE appeals (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        violation INTEGER NOT NULL UNIQUE,
        account INTEGER NOT NULL,
        reason TEXT NOT NULL,
        images TEXT NOT NULL,
        at INTEGER NOT NULL,
        status TEXT NOT NULL DEFAULT 'pending',
        reviewedAt INTEGER,
        note TEXT
      );
      CREATE INDEX appeals_of ON appeals (account, id);
    `,
  },
];

export interface Appeal {
  id: number;
  violation: number;
  account: number;
  reason: string;
  /** JSON: the addresses of the pictures. */
  images: string;
  at: number;
  status: 'pending' | 'approved' | 'rejected';
  reviewedAt: number | null;
  note: string | null;
}

const EIGHT_HOURS_MS = 8 * 3_600_000;
const maybeTime = (time: number | null) => (time === null ? undefined : isoTime(time));

/** The deadline as notices write it: in China's time, whatever the phone's. */
function deadlineLabel(time: number, language: unknown): string {
  const shown = isoTime(time + EIGHT_HOURS_MS)
    .slice(0, 16)
    .replace('T', ' ');
  return language === 'zh' ? `${shown}（UTC+8）` : `${shown} (UTC+8)`;
}

/** The Chinese names of reasons, as moderators write them. */
const REASON_LABELS: Record<string, string> = {
  spam: '垃圾信息',
  harassment: '骚扰',
  hate_speech: '仇恨言论',
  sexual_content: '色情内容',
  scam: '诈骗',
  other: '其他',
};
export const reasonLabelOf = (reason: string): string | undefined => REASON_LABELS[reason];

export type Appeals = ReturnType<typeof createAppeals>;

/** Appeals of people against their penalties, one for each. */
export function createAppeals(store: Store, penalties: Penalties) {
  const against = ({ id }: Violation) =>
    store.get<Appeal>('SELECT * FROM appeals WHERE violation = ?', id);
  const mayAppeal = (violation: Violation) =>
    violation.revokedAt === null && !against(violation) && appealableUntil(violation) > Date.now();

  const recordOf = (appeal: Appeal) => {
    const violation = penalties.find(appeal.violation);
    return {
      id: String(appeal.id),
      violationId: String(appeal.violation),
      status: appeal.status,
      reason: appeal.reason,
      penaltyAction: violation?.penalty,
      createdAt: isoTime(appeal.at),
      reviewedAt: maybeTime(appeal.reviewedAt),
      reviewerNote: appeal.note ?? undefined,
    };
  };
  const find = (id: number) => store.get<Appeal>('SELECT * FROM appeals WHERE id = ?', id);

  return {
    find,
    recordOf,
    eligible: (account: Account, language: unknown) =>
      penalties
        .of(account)
        .filter(mayAppeal)
        .map((violation) => ({
          violationId: String(violation.id),
          penaltyAction: violation.penalty,
          reason: violation.reason,
          reasonLabel: language === 'zh' ? reasonLabelOf(violation.reason) : undefined,
          createdAt: isoTime(violation.at),
          appealDeadlineAt: isoTime(appealableUntil(violation)),
          appealDeadlineLabel: deadlineLabel(appealableUntil(violation), language),
        })),
    /** The bans of an account, and what has become of its appeals. */
    accountItems: (account: Account) =>
      penalties
        .of(account)
        .filter(({ penalty }) => isBan(penalty))
        .map((violation) => {
          const appeal = against(violation);
          return {
            violationId: String(violation.id),
            penaltyAction: violation.penalty,
            reason: violation.reason,
            reasonLabel: reasonLabelOf(violation.reason),
            createdAt: isoTime(violation.at),
            appealDeadlineAt: isoTime(appealableUntil(violation)),
            canAppeal: mayAppeal(violation),
            appeal: appeal && recordOf(appeal),
          };
        }),
    of: (account: Account, page: number, limit: number) =>
      store
        .all<Appeal>(
          'SELECT * FROM appeals WHERE account = ? ORDER BY id DESC LIMIT ? OFFSET ?',
          account.id,
          limit,
          (page - 1) * limit,
        )
        .map(recordOf),
    pending: () =>
      store.all<Appeal>("SELECT * FROM appeals WHERE status = 'pending' ORDER BY id").map(recordOf),

    /** Adds an appeal. The app recognises each refusal by its exact text, and shows its own. */
    add(
      account: Account,
      violationId: number,
      reason: string,
      images: readonly string[] = [],
      at = Date.now(),
    ) {
      const violation = penalties.find(violationId);
      if (!violation) throw new Refusal(404, 'violation not found');
      if (violation.account !== account.id) {
        throw new Refusal(403, 'violation not owned by current user');
      }
      const former = against(violation);
      // The same appeal again, as after a lost answer.
      if (former?.reason === reason) return recordOf(former);
      if (violation.revokedAt !== null) throw new Refusal(409, 'violation already revoked');
      if (former) throw new Refusal(409, 'this violation already has an appeal');
      if (appealableUntil(violation) <= Date.now()) throw new Refusal(403, 'appeal window expired');
      const { lastInsertRowid } = store.run(
        'INSERT INTO appeals (violation, account, reason, images, at) VALUES (?, ?, ?, ?, ?)',
        violation.id,
        account.id,
        reason,
        JSON.stringify(images),
        at,
      );
      const added = find(lastInsertRowid);
      if (!added) throw new Error('The appeal was not kept');
      return recordOf(added);
    },
    decide(appeal: Appeal, status: 'approved' | 'rejected', note: string | null, at = Date.now()) {
      store.run(
        'UPDATE appeals SET status = ?, note = ?, reviewedAt = ? WHERE id = ?',
        status,
        note,
        at,
        appeal.id,
      );
    },
  };
}
