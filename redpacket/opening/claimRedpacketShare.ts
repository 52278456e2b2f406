import { ApiError } from '@/foundation/api/apiError';
import { redpacketKey, claimRedpacket, redpacketQuery } from '@/foundation/api/redpackets';
import { t } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { attempt, toastFailure } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { successFeedback } from '@/platform/device/haptics';
import { mapRedpacketApiError } from '@/redpacket/rules/mapRedpacketApiError';
import { findClaimForUser, collectRedpacketIdentityIds } from '@/redpacket/rules/redpacketIdentity';
import { walletKey } from '@/foundation/api/wallet/walletCalls';

export interface ClaimedShare {
  amount: string;
  symbol: string;
  /** The chain has it; else it is on its way. */
  isPaid: boolean;
}

const INCOMPLETE = 400;
const FORBIDDEN = 422;

/** Reads the red packet and the wallet again, which a claim has changed. */
const refreshAfterClaim = (redpacketId: string) =>
  Promise.all([
    queryClient.invalidateQueries({ queryKey: redpacketKey(redpacketId) }),
    queryClient.invalidateQueries({ queryKey: walletKey }),
  ]).catch(() => undefined);

/** The user's share, if they have claimed it before or the answer to the claim was lost. */
function ownShare(redpacketId: string): ClaimedShare | undefined {
  const packet = queryClient.getQueryData(redpacketQuery(redpacketId).queryKey);
  const claim = findClaimForUser(packet, collectRedpacketIdentityIds(currentAuthRef.current));
  if (!packet || !claim || claim.status === 'failed') return undefined;
  const { amount, status } = claim;
  return { amount, symbol: packet.symbol, isPaid: status === 'success' };
}

type ClaimOutcome = ClaimedShare | 'failed' | 'forbidden' | 'noWallet';

async function claim(redpacketId: string, wallet: string | undefined): Promise<ClaimOutcome> {
  try {
    const { status, amount, symbol } = await claimRedpacket(redpacketId, wallet);
    void refreshAfterClaim(redpacketId);
    if (status !== 'failed') {
      successFeedback();
      return { amount, symbol, isPaid: status === 'success' };
    }
    showToast({ type: 'error', text1: t('assets.redpacket.claimFailed') });
    return 'failed';
  } catch (error) {
    await refreshAfterClaim(redpacketId);
    const share = ownShare(redpacketId);
    if (share) return share;
    const code = error instanceof ApiError ? error.code : undefined;
    if (!wallet && code === INCOMPLETE) return 'noWallet';
    if (code === FORBIDDEN) return 'forbidden';
    throw error;
  }
}

/** Claims the user's share; a failure shows its reason. */
export const claimRedpacketShare = async (
  redpacketId: string,
  wallet: string | undefined,
): Promise<ClaimOutcome> =>
  (await attempt(
    () => claim(redpacketId, wallet),
    toastFailure((error) => mapRedpacketApiError(error, 'claim')),
  )) ?? 'failed';
