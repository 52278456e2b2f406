import { asNumber, isRecord } from '@/foundation/api/records';
import type { Translate } from '@/foundation/i18n/texts';
import {
  businessIdOf,
  parseCustomElemDataJson,
  readCustomElemString,
} from '@/platform/im/customPayload';

const IX_NOTICE_BUSINESS_ID = 'vorna_ix_notice';

/** Tells of a reward for a post, or reminds of the day's tasks. */
export interface IxNoticePayload {
  kind: 'lottery_win' | 'daily_reminder';
  points: number | null;
  postId: string | null;
}

/** Takes a card's record or its JSON text; null for any other card. */
export function parseIxNoticePayload(data: unknown): IxNoticePayload | null {
  const record = isRecord(data) ? data : parseCustomElemDataJson({ data });
  if (!record || businessIdOf(record) !== IX_NOTICE_BUSINESS_ID) return null;
  const kind = readCustomElemString(record, 'kind');
  if (Number(record.version) !== 1) return null;
  if (kind !== 'lottery_win' && kind !== 'daily_reminder') return null;
  return {
    kind,
    points: asNumber(record.points) ?? null,
    postId: readCustomElemString(record, 'postId') || null,
  };
}

export function buildIxNoticeText({ kind, points }: IxNoticePayload, t: Translate): string {
  return kind === 'lottery_win'
    ? t('ixNotice.lotteryWin', { points: points ?? 0 })
    : t('ixNotice.dailyReminder');
}
