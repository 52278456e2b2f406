import { fundRedpacket, isFinalRefusal, type FundStatus } from '@/foundation/api/redpackets';
import { AppError } from '@/foundation/errors/appError';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { t } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { myId } from '@/foundation/session/perAccount';
import { authUserScope } from '@/foundation/session/session.types';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { isHex, transactionHash } from '@/platform/wallets/evm';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { LATE_PAYMENT_MS } from '@/wallet/core/handoff/handoff';
import { registerLateAnswer } from '@/wallet/core/signing/lateSignatures';
import {
  dropFunding,
  fundingsOf,
  isPaidFor,
  keepFunding,
  takeOverFunding,
  type Funding,
} from './fundingRecords';
import { paymentNews } from './paymentNews';

const PATIENCE_MS = 6000;
const RETRY_MS = { first: 2000, longest: 60_000 };

/** "waiting" stays on the device and is reported again; "refused" has been told and is over. */
export type Report = FundStatus | 'waiting' | 'refused';

export const isSignedIn = (userId: string): boolean => myId() === userId;

function tellRefusal({ amount = '', signedTx, txHash }: Funding) {
  const signed = signedTx && isHex(signedTx) ? transactionHash(signedTx) : '';
  const hash = txHash ?? signed;
  showThemedAlert({
    title: t('assets.redpacket.fundRefusedTitle'),
    message: t('assets.redpacket.fundRefusedMessage', { amount, hash }),
    buttons: [{ text: t('assets.redpacket.fundProcessingAck') }],
  });
}

/** Reports one payment, once at a time for each red packet. Its record goes only with a verdict. */
export const reportFunding = singleFlight(
  async (userId: string, funding: Funding): Promise<Report> => {
    if (!isSignedIn(userId)) return 'waiting';
    paymentNews.set({ funding, isRefused: false });
    const { redpacketId, from, signedTx, txHash } = funding;
    const payment = { from, ...(txHash ? { txHash } : { signedTx }) };
    try {
      const status = await fundRedpacket(redpacketId, payment, PATIENCE_MS);
      await dropFunding(userId, funding);
      void queryClient.invalidateQueries({ queryKey: ['wallet'] });
      if (status !== 'pending' && isSignedIn(userId)) {
        showToast({ type: 'success', text1: t('assets.redpacket.fundSent') });
      }
      return status;
    } catch (error) {
      // Whoever is gone can't be told: the refusal comes again when they are back.
      if (!isFinalRefusal(error) || !isSignedIn(userId)) return 'waiting';
      await dropFunding(userId, funding);
      paymentNews.set({ funding, isRefused: true });
      tellRefusal(funding);
      return 'refused';
    }
  },
  (userId, { redpacketId }) => `${userId}:${redpacketId}`,
);

/** True when nothing is left to report. */
const reportAll = singleFlight(
  async (userId: string): Promise<boolean> => {
    await takeOverFunding(authUserScope(currentAuthRef.current) ?? userId, userId);
    let isDone = true;
    // The oldest first: from one wallet, they have to reach the chain in their order.
    for (const funding of (await fundingsOf(userId)).reverse()) {
      if (isPaidFor(funding)) {
        if ((await reportFunding(userId, funding)) === 'waiting') isDone = false;
      } else if (Date.now() - funding.createdAt > LATE_PAYMENT_MS) {
        await dropFunding(userId, funding);
      }
    }
    return isDone;
  },
  (userId) => userId,
);

let retry: ReturnType<typeof setTimeout> | undefined;

/** Finishes what was paid while the app, the network or the service was gone, however long that takes. */
export async function resumeFundings(wait = RETRY_MS.first): Promise<void> {
  clearTimeout(retry);
  const userId = myId();
  if (!userId || (await reportAll(userId).catch(() => false))) return;
  clearTimeout(retry);
  retry = setTimeout(() => void resumeFundings(Math.min(2 * wait, RETRY_MS.longest)), wait);
}

/** Two payments from one wallet would take the same place on the chain, and one of them would be lost. */
export async function finishEarlierFundings(from: string): Promise<void> {
  const userId = myId();
  if (!userId) return;
  for (const funding of (await fundingsOf(userId)).reverse()) {
    if (!isPaidFor(funding) || !isSameAddress(funding.from, from)) continue;
    if ((await reportFunding(userId, funding)) === 'waiting') {
      void resumeFundings();
      throw new AppError('unfinished', 'assets.redpacket.fundUnfinished');
    }
  }
}

// A wallet's answer without its page: it belongs to the red packet whose hand-off it names.
registerLateAnswer(async ({ state, signedTx, txHash }, payerId) => {
  const funding = (await fundingsOf(payerId)).find((one) => one.state === state);
  if (!funding) return false;
  await keepFunding(payerId, { ...funding, signedTx, txHash });
  void resumeFundings();
  return true;
});
