import { resolvePenaltyLabel, resolveReportReasonLabel } from '@/chat/notices/moderationText';
import { fetchAccountAppeal } from '@/foundation/api/appeals';
import { t } from '@/foundation/i18n/texts';
import type { PenaltyLookup } from '@/foundation/session/accountDenied';
import { penaltyToShow } from './accountAppeal';

/** Reads the penalty for the alert that tells a user why they can't sign in. */
export const lookUpPenalty: PenaltyLookup = async (appealToken, locale) => {
  const info = await fetchAccountAppeal(appealToken);
  const penalty = info.accountStatus === 'active' ? undefined : penaltyToShow(info);
  return (
    penalty && {
      penalty: resolvePenaltyLabel(penalty.penaltyAction, t),
      reason: resolveReportReasonLabel(penalty, t, locale),
    }
  );
};
