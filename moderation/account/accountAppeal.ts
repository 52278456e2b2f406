import { queryOptions } from '@tanstack/react-query';
import { ApiError } from '@/foundation/api/apiError';
import {
  fetchAccountAppeal,
  submitAccountAppeal,
  type AccountAppealInfo,
  type AccountPenalty,
} from '@/foundation/api/appeals';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import { t } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { toastExplained } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';

/** The state of an account, as the server tells for an appeal token. */
export type AccountAppealState =
  | { state: 'restored' }
  | { state: 'expired' }
  | { state: 'disabled'; penalty: AccountPenalty | undefined };

/** The state that an error of the server means for good; undefined for errors that may pass. */
function verdictOf(error: unknown): AccountAppealState | undefined {
  if (!(error instanceof ApiError)) return undefined;
  if (error.errorCode === 'ACCOUNT_ALREADY_ACTIVE') return { state: 'restored' };
  const isOver = error.code === 401 || error.errorCode === 'APPEAL_TOKEN_INVALID';
  return isOver ? { state: 'expired' } : undefined;
}

/** The first penalty that can be appealed, else the newest one. */
export const penaltyToShow = ({ items }: AccountAppealInfo): AccountPenalty | undefined =>
  items.find(({ canAppeal, violationId }) => canAppeal && violationId) ?? items[0];

export const accountAppealQuery = (appealToken: string) =>
  queryOptions({
    queryKey: ['accountAppeal', appealToken],
    queryFn: async ({ signal }): Promise<AccountAppealState> => {
      if (!appealToken) return { state: 'expired' };
      try {
        const info = await fetchAccountAppeal(appealToken, signal);
        return { state: 'disabled', penalty: penaltyToShow(info) };
      } catch (error) {
        const verdict = verdictOf(error);
        if (verdict) return verdict;
        throw error;
      }
    },
  });

async function hasAppealed(appealToken: string, violationId: string): Promise<true | undefined> {
  const { items } = await fetchAccountAppeal(appealToken);
  const appealed = items.find((item) => item.violationId === violationId)?.appeal;
  return appealed ? true : undefined;
}

/** Sends an appeal, and resolves once the page has its new state; true when it was accepted. */
export async function appealAccount(
  appealToken: string,
  { violationId }: AccountPenalty,
  reason: string,
): Promise<boolean> {
  const { queryKey } = accountAppealQuery(appealToken);
  try {
    await confirmedChange(
      () => submitAccountAppeal(appealToken, violationId, reason).then(() => true),
      () => hasAppealed(appealToken, violationId),
    );
    showToast({ type: 'success', text1: t('accountAppeal.submitted') });
  } catch (error) {
    const verdict = verdictOf(error);
    if (verdict) {
      queryClient.setQueryData(queryKey, verdict);
      return false;
    }
    const isSecond =
      error instanceof ApiError && /already has an appeal/i.test(error.serverText ?? '');
    if (isSecond) showToast({ type: 'error', text1: t('accountAppeal.alreadyAppealed') });
    else toastExplained('accountAppeal.submitFailed', 'accountAppeal.submitError')(error);
    await queryClient.invalidateQueries({ queryKey });
    return false;
  }
  await queryClient.invalidateQueries({ queryKey });
  return true;
}
