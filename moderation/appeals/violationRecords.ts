import type { EligibleViolation, UgcAppeal } from '@/foundation/api/appeals.types';
import type { Translate } from '@/foundation/i18n/texts';
import { timeZone } from '@/foundation/time/present';
import type { IconName } from '@/foundation/ui/Icon';
import { formatDateTime } from '@/moderation/parts/formatDateTime';
import type { Tone } from '@/moderation/parts/appealPalette';
import { hasLongAppeal, LADDER, penaltyLabel, penaltyLadderIndex } from './penaltyRules';

export interface RecordRow {
  key: string;
  icon: IconName;
  iconTone: Tone;
  title: string;
  tag: string;
  tagTone: Tone;
  description: string;
  meta: string;
  opens: { eligible: EligibleViolation } | { appeal: UgcAppeal };
}

const APPEAL_ROWS = {
  pending: ['hourglass-outline', 'amber', 'appeal.records.pending', 'appeal.records.descPending'],
  approved: ['refresh-outline', 'green', 'appeal.records.revoked', 'appeal.records.descApproved'],
  rejected: ['close-outline', 'gray', 'appeal.records.active', 'appeal.records.descRejected'],
  unknown: ['help-outline', 'gray', 'appeal.records.unknown', 'appeal.records.descUnknown'],
} as const;

/** The penalties that can be appealed, then all appeals. */
export function recordRows(
  eligible: readonly EligibleViolation[],
  appeals: readonly UgcAppeal[],
  t: Translate,
  zone = timeZone.get(),
): RecordRow[] {
  const penalties = eligible.map((violation): RecordRow => {
    const { violationId: id, penaltyAction, createdAt } = violation;
    return {
      key: `eligible-${id}`,
      icon: 'alert-outline',
      iconTone: 'red',
      title: penaltyLabel(penaltyAction, t),
      tag: t('appeal.records.eligible'),
      tagTone: 'amber',
      description: t(
        hasLongAppeal(penaltyAction)
          ? 'appeal.records.eligibleOnce'
          : 'appeal.records.eligibleDesc',
      ),
      meta: t('appeal.records.metaEligible', { time: formatDateTime(createdAt, zone), id }),
      opens: { eligible: violation },
    };
  });
  const answers = appeals.map((appeal): RecordRow => {
    const [icon, tone, tag, description] = APPEAL_ROWS[appeal.status ?? 'unknown'];
    const { id, penaltyAction, createdAt } = appeal;
    return {
      key: `appeal-${id}`,
      icon,
      iconTone: tone,
      title: penaltyLabel(penaltyAction, t),
      tag: t(tag),
      tagTone: tone,
      description: t(description),
      meta: t('appeal.records.metaAppeal', { time: formatDateTime(createdAt, zone), id }),
      opens: { appeal },
    };
  });
  return [...penalties, ...answers];
}

/** The highest step that any of these has reached, from 1; 0 where there are none. */
export const recordLevel = (records: readonly { penaltyAction: string }[]): number =>
  Math.min(
    LADDER.length,
    1 + Math.max(-1, ...records.map(({ penaltyAction }) => penaltyLadderIndex(penaltyAction))),
  );

export function recordSummary(
  eligible: readonly EligibleViolation[],
  appeals: readonly UgcAppeal[],
  t: Translate,
): string {
  const pending = appeals.filter(({ status }) => status === 'pending').length;
  if (pending > 0) return t('appeal.records.summaryPending', { n: pending });
  if (eligible.length > 0) return t('appeal.records.summaryEligible', { n: eligible.length });
  return t('appeal.records.summaryNone');
}
