/*
 * Writes a parsed moderation notice as lines of translated text, and its title alone for previews.
 * buildModerationNoticeText picks one of three line builders by kind, drops the lines that came
 * out empty and joins the rest. Words from the server are translated where a label is known and
 * shown as they are otherwise. Free text from people is first squeezed onto one line and cut,
 * since the line break is what separates the parts of a notice.
 */
import { ACCOUNT_SUPPORT_EMAIL } from '@/foundation/config/appConfig';
import type { AppLocale } from '@/foundation/i18n/language';
import type { TextKey, Translate } from '@/foundation/i18n/texts';
import { moderationNoticesTexts } from '@/foundation/i18n/texts/moderationNotices';
import type { ModerationNoticePayload } from './moderationNotice';

/**
 * Limits the cast in labelOf to these two groups of keys, so that a label can be asked for without
 * parameters.
 */
type PlainKey = Extract<TextKey, `penalty.${string}` | `reportReason.${string}`>;

/** The text of a key that a server's word may lead to. */
const labelOf = (group: 'penalty' | 'reportReason', word: string, t: Translate) => {
  const key = `${group}.${word}`;
  // "unnamed" and "original" are labels for a missing word, not words of the server. If the server
  // did send "unnamed", the lookup fails and the callers show the word itself.
  return word !== 'unnamed' && word !== 'original' && key in moderationNoticesTexts
    ? t(key as PlainKey)
    : undefined;
};

/**
 * Goes from the translated label to the raw word, and to the fallback only when there is no word.
 * Appeals pass a fallback of their own.
 */
export const resolvePenaltyLabel = (
  penalty: string,
  t: Translate,
  unnamed: PlainKey = 'penalty.unnamed',
): string => labelOf('penalty', penalty, t) ?? (penalty || t(unnamed));

/** Chinese readers get the server's own label first, which is written in Chinese. */
export function resolveReportReasonLabel(
  { reason, reasonLabel }: { reason: string; reasonLabel: string },
  t: Translate,
  locale: AppLocale,
): string {
  if (locale === 'zh' && reasonLabel) return reasonLabel;
  const known = labelOf('reportReason', reason, t);
  // An unknown reason prefers the server's label, even in another language, to its bare code.
  return known ?? (reasonLabel || reason || t('reportReason.unnamed'));
}

/** The reviewers' free text on one line, so that it can't pass for lines of the notice. */
const oneLine = (text: string, most: number) => text.replace(/\s+/g, ' ').trim().slice(0, most);

const EIGHT_HOURS = 8 * 3600 * 1000;

/** In China's time, whatever the phone's time zone. */
function formatAppealDeadline(text: string, t: Translate): string {
  // Only a date followed by a time is converted. Any other text is shown as it came, and an empty
  // one stays empty, which penaltyLines tests for.
  const time = /^\d{4}-\d{2}-\d{2}T/.test(text) ? Date.parse(text) : NaN;
  if (Number.isNaN(time)) return text;
  // toISOString prints UTC, so moving the time itself by eight hours yields China's clock:
  // 2026-01-31T16:30Z reads "2026-01-31T16:30" before and "2026-02-01 00:30" after.
  const shown = new Date(time + EIGHT_HOURS).toISOString().slice(0, 16).replace('T', ' ');
  return t('notice.deadline', { time: shown });
}

function subjectOf(
  { targetNickname, targetUserId }: Extract<ModerationNoticePayload, { kind: 'report_outcome' }>,
  t: Translate,
): string {
  // A nickname is chosen by its user, so it is cut and kept on one line like the notes.
  const name = oneLine(targetNickname, 64);
  // Compared with undefined so that an ID of 0 would still be shown.
  if (name && targetUserId !== undefined) {
    return t('notice.subjectWithID', { name, id: targetUserId });
  }
  if (name) return t('notice.subjectNamed', { name });
  if (targetUserId !== undefined) return t('notice.subjectID', { id: targetUserId });
  return t('notice.subjectUnknown');
}

function outcomeLines(
  notice: Extract<ModerationNoticePayload, { kind: 'report_outcome' }>,
  t: Translate,
  locale: AppLocale,
) {
  const subject = subjectOf(notice, t);
  const report = [
    t('notice.reportID', { id: notice.reportId }),
    t('notice.reportReason', { reason: resolveReportReasonLabel(notice, t, locale) }),
  ];
  // The reported person is named in the opening sentence when action was taken, but on a line
  // after the report when it was dismissed.
  return notice.outcome === 'actioned'
    ? [
        t('notice.outcomeTitle'),
        t('notice.handled', { subject }),
        ...report,
        t('notice.handledThanks'),
      ]
    : [
        t('notice.outcomeTitle'),
        t('notice.reviewed'),
        ...report,
        t('notice.reportedUser', { subject }),
        t('notice.reviewedThanks'),
      ];
}

function penaltyLines(
  notice: Extract<ModerationNoticePayload, { kind: 'report_target' }>,
  t: Translate,
  locale: AppLocale,
) {
  const { reportId, penaltyAction, targetPostId, violationId, appealDeadlineAt } = notice;
  const note = oneLine(notice.adminNote, 200);
  // A ban takes precedence over any deadline: its last line gives the support address and the
  // report ID instead.
  const isBan = penaltyAction === 'ban_30d' || penaltyAction === 'ban_permanent';
  const deadline = formatAppealDeadline(appealDeadlineAt, t);
  // An entry that starts with a field and && is "" when that field is empty, and the line vanishes
  // in buildModerationNoticeText.
  return [
    t('notice.penaltyTitle'),
    t('notice.penalised'),
    t('notice.reportID', { id: reportId }),
    t('notice.violationReason', { reason: resolveReportReasonLabel(notice, t, locale) }),
    t('notice.action', { penalty: resolvePenaltyLabel(penaltyAction, t) }),
    targetPostId && t('notice.post', { id: targetPostId }),
    note && t('notice.note', { note }),
    violationId && t('notice.penaltyID', { id: violationId }),
    isBan
      ? t('notice.afterBan', { email: ACCOUNT_SUPPORT_EMAIL, id: reportId })
      : deadline
        ? t('notice.appealBefore', { deadline })
        : t('notice.appealSoon'),
  ];
}

function appealLines(
  notice: Extract<ModerationNoticePayload, { kind: 'appeal_result' }>,
  t: Translate,
) {
  const note = oneLine(notice.reviewerNote, 200);
  const isApproved = notice.decision === 'approved';
  // An approved appeal shows the note as an extra line, if there is one. A rejected one always
  // ends with a line, either the reason or the hint to ask support.
  return [
    t('notice.appealTitle'),
    t(isApproved ? 'notice.appealApproved' : 'notice.appealRejected'),
    t('notice.appealID', { id: notice.appealId }),
    t('notice.originalPenaltyID', { id: notice.violationId }),
    t('notice.originalAction', {
      penalty: resolvePenaltyLabel(notice.penaltyAction, t, 'penalty.original'),
    }),
    ...(isApproved
      ? [t('notice.revoked'), note && t('notice.reviewNote', { note })]
      : [note ? t('notice.rejectedBecause', { note }) : t('notice.askSupport')]),
  ];
}

export function buildModerationNoticeText(
  notice: ModerationNoticePayload,
  t: Translate,
  locale: AppLocale,
): string {
  const lines =
    notice.kind === 'report_outcome'
      ? outcomeLines(notice, t, locale)
      : notice.kind === 'report_target'
        ? penaltyLines(notice, t, locale)
        : appealLines(notice, t);
  // Removes the empty entries before joining, so that they leave no blank lines.
  return lines.filter(Boolean).join('\n');
}

/**
 * These must stay the keys that the three line builders begin with, or the preview and the notice
 * would carry different titles.
 */
const TITLES = {
  report_outcome: 'notice.outcomeTitle',
  report_target: 'notice.penaltyTitle',
  appeal_result: 'notice.appealTitle',
} as const;

/** The first line of the text. */
export const moderationNoticePreviewLine = (
  { kind }: ModerationNoticePayload,
  t: Translate,
): string => t(TITLES[kind]);
