import { ApiError } from '@/foundation/api/apiError';
import {
  redpacketKey,
  claimRedpacket,
  redpacketHistoryQuery,
  redpacketQuery,
  type RedpacketHistoryItem,
} from '@/foundation/api/redpackets';
import { AppError } from '@/foundation/errors/appError';
import { fetchFresh, queryClient } from '@/foundation/query/queryClient';
import { attempt, toastFailure } from '@/foundation/ui/attempt';
import { successFeedback } from '@/platform/device/haptics';
import { startRedpacketSettlementWatch } from '@/redpacket/cards/redpacketSettlementWatch';
import {
  isRedpacketAlreadyClaimedError,
  mapRedpacketApiError,
} from '@/redpacket/rules/mapRedpacketApiError';
import { findClaimForUser } from '@/redpacket/rules/redpacketIdentity';
import { readRedpacketIdentity } from '@/redpacket/rules/useRedpacketIdentity';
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

/** A share that has arrived, though the service lists it late among the claims, or under another name. */
export function findMyReceivedRedpacketInHistory(
  received: readonly RedpacketHistoryItem[],
  redpacketId: string,
): ClaimedShare | undefined {
  const mine = received.find((one) => one.redpacketId === redpacketId && one.role === 'received');
  return mine && { amount: mine.amount, symbol: mine.symbol, isPaid: true };
}

/** The user's share, if they have claimed it before or the answer to the claim was lost. */
async function ownShare(redpacketId: string): Promise<ClaimedShare | undefined> {
  const packet = queryClient.getQueryData(redpacketQuery(redpacketId).queryKey);
  const claim = findClaimForUser(packet, await readRedpacketIdentity());
  if (!packet || !claim || claim.status === 'failed') {
    const received = await fetchFresh(redpacketHistoryQuery('received')).catch(() => []);
    return findMyReceivedRedpacketInHistory(received, redpacketId);
  }
  const { amount, status } = claim;
  return { amount, symbol: packet.symbol, isPaid: status === 'success' };
}

/** "claimed": before, by the service's word, which lists it nowhere. Another try can't help. */
type ClaimOutcome = ClaimedShare | 'failed' | 'forbidden' | 'claimed' | 'noWallet';

async function claim(redpacketId: string, wallet: string | undefined): Promise<ClaimOutcome> {
  try {
    const { status, amount, symbol } = await claimRedpacket(redpacketId, wallet);
    if (status === 'failed') throw new AppError('failed', 'assets.redpacket.claimFailed');
    if (status === 'pending') void startRedpacketSettlementWatch(redpacketId);
    void refreshAfterClaim(redpacketId);
    successFeedback();
    return { amount, symbol, isPaid: status === 'success' };
  } catch (error) {
    await refreshAfterClaim(redpacketId);
    const share = await ownShare(redpacketId);
    if (share) return share;
    if (isRedpacketAlreadyClaimedError(error)) return 'claimed';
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
    toastFailure((error) => mapRedpacketApiError(error, 'opening')),
  )) ?? 'failed';
