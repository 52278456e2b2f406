import { ApiError } from '@/foundation/api/apiError';
import { appealsKey, myAppealsQuery, submitAppeal } from '@/foundation/api/appeals';
import type { UgcAppeal } from '@/foundation/api/appeals.types';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import { uploadEvidence } from '@/foundation/api/reports';
import { errorText } from '@/foundation/errors/errorText';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { queryClient, fetchFresh } from '@/foundation/query/queryClient';
import { beforeSignOut } from '@/foundation/session/beforeSignOut';
import { attempt, toastExplained } from '@/foundation/ui/attempt';

/** The server's messages for refused appeals. */
const REFUSALS = new Map<string, PlainTextKey>([
  ['violation not found', 'appeal.submit.errors.violationNotFound'],
  ['violation not owned by current user', 'appeal.submit.errors.notOwned'],
  ['violation already revoked', 'appeal.submit.errors.alreadyRevoked'],
  ['this penalty cannot be appealed', 'appeal.submit.errors.notAppealable'],
  ['appeal window expired', 'appeal.submit.errors.expired'],
  ['this violation already has an appeal', 'appeal.submit.errors.alreadyAppealed'],
  ['reason required', 'appeal.submit.errors.reasonRequired'],
  ['reason max 500 chars', 'appeal.submit.errors.reasonTooLong'],
  ['evidence images max 9', 'appeal.submit.errors.tooManyImages'],
  ['evidence image must be https', 'appeal.submit.errors.invalidImage'],
]);

function reasonOf(error: unknown): string {
  const said = error instanceof ApiError ? error.serverText : undefined;
  const known = said && REFUSALS.get(said);
  return known ? t(known) : errorText(error, 'appeal.submit.retry');
}

/** Each penalty has one appeal at most. */
export const appealAgainst = (appeals: readonly UgcAppeal[] | undefined, violationId: string) =>
  appeals?.find((appeal) => appeal.violationId === violationId);

async function findAppeal(violationId: string): Promise<UgcAppeal | undefined> {
  const appeals = await fetchFresh(myAppealsQuery);
  return appealAgainst(appeals, violationId);
}

/** Sends an appeal. Undefined after a failure, which is shown here; the form keeps its content for another try. */
export async function sendAppeal(
  violationId: string,
  reason: string,
  images: readonly string[],
): Promise<UgcAppeal | undefined> {
  const send = async () => {
    const evidenceImages = await uploadEvidence(images);
    return confirmedChange(
      () => submitAppeal({ violationId, reason, evidenceImages }),
      () => findAppeal(violationId),
    );
  };
  const sent = await attempt(
    () => beforeSignOut(send, 'appeal.notSent'),
    toastExplained('appeal.submit.failed', reasonOf),
  );
  void queryClient.invalidateQueries({ queryKey: appealsKey });
  return sent;
}

/** Adds a suggested reason at the end of the text, unless it is there already. */
export function appendSuggestion(reason: string, suggestion: string, separator: string): string {
  if (reason.trim() === '') return suggestion;
  return reason.includes(suggestion) ? reason : `${reason}${separator}${suggestion}`;
}
