import type { TextKey, Translate } from '@/foundation/i18n/texts';
import { appealsTexts } from '@/foundation/i18n/texts/appeals';

const DAY_MS = 24 * 3_600_000;

/** Each penalty's step on the ladder, and for how many days it holds. */
const PENALTIES: Partial<Record<string, { step: LadderStep; days?: number }>> = {
  warning: { step: 0 },
  hide_content: { step: 0 },
  mute_3d: { step: 1, days: 3 },
  mute_7d: { step: 2, days: 7 },
  ban_30d: { step: 3, days: 30 },
  ban_permanent: { step: 4 },
};

export const LADDER = [0, 1, 2, 3, 4] as const;
export type LadderStep = (typeof LADDER)[number];

type NameKey = Extract<TextKey, `appeal.penaltyName.${string}`>;

/** A word that is not known here is shown as the server sent it. */
export function penaltyLabel(action: string | undefined, t: Translate): string {
  if (!action) return t('appeal.penaltyName.unnamed');
  const key = `appeal.penaltyName.${action}`;
  return key in appealsTexts ? t(key as NameKey) : action;
}

export const penaltyLadder = (t: Translate): string[] =>
  LADDER.map((step) => t(`appeal.ladder.${step}`));

export const penaltyLadderIndex = (action = ''): LadderStep => PENALTIES[action]?.step ?? 1;

const penaltyDurationDays = (action = ''): number | null => PENALTIES[action]?.days ?? null;

/** Unknown penalties aren't shown as a limit of the account. */
export const isAccountLimited = (action = ''): boolean => (PENALTIES[action]?.step ?? 0) > 0;

/** Locked accounts have longer than seven days to appeal. */
export const hasLongAppeal = (action = ''): boolean => penaltyLadderIndex(action) >= 3;

/** The progress of a penalty of unknown length. */
const SOME = 0.32;

/** The share of a penalty that is over, from 0 to 1. */
export function penaltyProgress(createdAt: string, action?: string, now = Date.now()): number {
  const days = penaltyDurationDays(action);
  const start = Date.parse(createdAt);
  if (days === null || Number.isNaN(start)) return SOME;
  return Math.min(1, Math.max(0, (now - start) / (days * DAY_MS)));
}

export function remainingText(
  createdAt: string,
  action: string | undefined,
  t: Translate,
  now = Date.now(),
): string {
  const days = penaltyDurationDays(action);
  const start = Date.parse(createdAt);
  if (Number.isNaN(start)) return t('appeal.remaining.unknown');
  if (days === null) return t('appeal.remaining.pending');
  const left = start + days * DAY_MS - now;
  if (left <= 0) return t('appeal.remaining.expired');
  const hours = Math.floor(left / 3_600_000);
  return hours >= 24
    ? t('appeal.remaining.days', { days: Math.floor(hours / 24), hours: hours % 24 })
    : t('appeal.remaining.hours', { hours });
}
