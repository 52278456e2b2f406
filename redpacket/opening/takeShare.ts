import { ApiError } from '@/foundation/api/apiError';
import { claimRedpacket } from '@/foundation/api/redpackets';
import { t } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { successFeedback } from '@/platform/device/haptics';
import { redpacketErrorText } from '../rules/errorText';

export interface Share {
  amount: string;
  symbol: string;
  /** The chain has it; else it is on its way. */
  isPaid: boolean;
}

const ALREADY_CLAIMED = 409;
const INCOMPLETE = 400;

/** Looks again at what the claim has changed. */
const refresh = (redpacketId: string) =>
  Promise.all([
    queryClient.invalidateQueries({ queryKey: ['redpacket', redpacketId] }),
    queryClient.invalidateQueries({ queryKey: ['wallet'] }),
  ]).catch(() => undefined);

/** Null for whoever has taken theirs before: the red packet, looked at again, says so. */
export async function takeShare(
  redpacketId: string,
  wallet: string | undefined,
): Promise<Share | 'failed' | 'noWallet' | null> {
  try {
    const { status, amount, symbol } = await claimRedpacket(redpacketId, wallet);
    void refresh(redpacketId);
    if (status !== 'failed') {
      successFeedback();
      return { amount, symbol, isPaid: status === 'success' };
    }
    showToast({ type: 'error', text1: t('assets.redpacket.claimFailed') });
    return 'failed';
  } catch (error) {
    await refresh(redpacketId);
    if (error instanceof ApiError && error.code === ALREADY_CLAIMED) return null;
    if (!wallet && error instanceof ApiError && error.code === INCOMPLETE) return 'noWallet';
    showToast({ type: 'error', text1: redpacketErrorText(error, 'claim') });
    return 'failed';
  }
}
