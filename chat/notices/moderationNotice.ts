/*
 * Turns the loosely typed record of a moderation card into one of three strict notice shapes, or
 * null. Strings and numbers are normalised first, then the kind decides which fields are required
 * and kept. Parsing says nothing of who sent the card, so extractPenaltyAppealViolationId checks
 * the sender before it reads a card or falls back to the text of older notices.
 */
import type { UnknownRecord } from '@/foundation/api/records';
import { businessIdOf, cardRecordOf } from '@/platform/im/customPayload';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';

const MODERATION_NOTICE_BUSINESS_ID = 'vorna_moderation_notice';

interface ReportNotice {
  reportId: string;
  reason: string;
  reasonLabel: string;
}

/** The outcome of a report, a penalty or an appeal. Texts are "" where the notice has none. */
export type ModerationNoticePayload =
  | (ReportNotice & {
      kind: 'report_outcome';
      outcome: 'actioned' | 'dismissed';
      targetUserId?: number;
      targetNickname: string;
    })
  | (ReportNotice & {
      kind: 'report_target';
      penaltyAction: string;
      adminNote: string;
      targetPostId: string;
      /** Only where the penalty can be appealed. */
      violationId: string;
      appealDeadlineAt: string;
    })
  | {
      kind: 'appeal_result';
      decision: 'approved' | 'rejected';
      appealId: string;
      violationId: string;
      penaltyAction: string;
      reviewerNote: string;
    };

/**
 * IDs may come as numbers or strings: 42 and " 42 " both become "42". Anything else, NaN and null
 * included, becomes "", so callers need no check for missing fields.
 */
const wordOf = (value: unknown): string =>
  typeof value === 'number' && Number.isFinite(value)
    ? String(value)
    : typeof value === 'string'
      ? value.trim()
      : '';

/** Null for any other card. The caller has to check the sender. */
export function parseModerationNoticePayload(card: UnknownRecord): ModerationNoticePayload | null {
  // Number() lets the version be 1 or "1"; a missing one becomes NaN and is rejected.
  if (businessIdOf(card) !== MODERATION_NOTICE_BUSINESS_ID || Number(card.version) !== 1) {
    return null;
  }
  const word = (name: string) => wordOf(card[name]);
  // These are taken raw because their exact value or type matters: unlike the kind, an outcome
  // with blanks around it is rejected.
  const { outcome, decision, targetUserId, canAppeal } = card;
  const report = {
    reportId: word('reportId'),
    reason: word('reason'),
    reasonLabel: word('reasonLabel'),
  };
  switch (word('kind')) {
    case 'report_outcome':
      // Without a known outcome the text could only guess between its two wordings, so the whole
      // card is dropped.
      if (outcome !== 'actioned' && outcome !== 'dismissed') return null;
      return {
        ...report,
        kind: 'report_outcome',
        outcome,
        targetNickname: word('targetNickname'),
        ...(typeof targetUserId === 'number' && { targetUserId }),
      };
    case 'report_target': {
      // Only these three forms count as yes; the string "true" does not.
      const mayAppeal = canAppeal === true || canAppeal === 1 || canAppeal === '1';
      // An empty ID is how the rest of the code learns that there is no appeal. The deadline below
      // is emptied with it, so the two can't disagree.
      const violationId = mayAppeal ? word('violationId') : '';
      return {
        ...report,
        kind: 'report_target',
        penaltyAction: word('penaltyAction'),
        adminNote: word('adminNote'),
        targetPostId: word('targetPostId'),
        violationId,
        appealDeadlineAt: violationId && word('appealDeadlineAt'),
      };
    }
    case 'appeal_result':
      // The ID and the notes may be missing, but an appeal without a decision has nothing to tell.
      if (decision !== 'approved' && decision !== 'rejected') return null;
      return {
        kind: 'appeal_result',
        decision,
        appealId: word('appealId'),
        violationId: word('violationId'),
        penaltyAction: word('penaltyAction'),
        reviewerNote: word('reviewerNote'),
      };
    default:
      return null;
  }
}

/**
 * Either the text or the message may be left out; a missing one simply yields no notice.
 */
interface PossibleNotice {
  from: string;
  /** Of a text message. */
  text?: string;
  message?: unknown;
}

/** The penalty that a message from Vorna lets its reader appeal; null for all other messages. */
export function extractPenaltyAppealViolationId(given: PossibleNotice): string | null {
  const { from, text = '', message } = given;
  // Comes before any parsing, because anyone can type the same words or send a card of the same
  // form.
  if (!isSystemImAccount(from)) return null;
  const notice = parseModerationNoticePayload(cardRecordOf(message));
  // An appealable card wins over the text. Any other card goes on to the text, as a message
  // without a card does.
  if (notice?.kind === 'report_target' && notice.violationId) return notice.violationId;
  // Older notices came as plain text.
  if (!text.includes('【社区处置通知】') && !text.includes('[Community Notice]')) return null;
  // The Chinese form is tried first and takes either colon; the "#" is optional in both.
  // "处罚编号：#88" gives "88", as "penalty id: 88" does.
  const found = /处罚编号[：:]\s*#?(\d+)/.exec(text) ?? /Penalty ID:\s*#?(\d+)/i.exec(text);
  return found?.[1] ?? null;
}
