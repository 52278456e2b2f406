import { fundRedpacket, isFinalRefusal, type FundStatus } from '@/foundation/api/redpackets';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { t } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { isHex, transactionHash } from '@/platform/wallets/evm';
import { registerLateAnswer } from '@/wallet/core/signing/lateSignatures';
import { dropFunding, fundingsOf, isPaidFor, keepFunding, type Funding } from './fundingRecords';

const FOREGROUND_MS = 6000;
const WAITS_MS = [2000, 4000, 8000, 16_000];
/** So long a wallet may take; what has no payment then never gets one. */
const UNPAID_MS = 600_000;

/** "waiting" stays on the device and is reported again; "refused" has been told and is over. */
export type Report = FundStatus | 'waiting' | 'refused';

const isSignedIn = (userId: string) => currentAuthRef.current?.im.userId === userId;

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
    const { redpacketId, from, signedTx, txHash } = funding;
    const payment = { from, ...(txHash ? { txHash } : { signedTx }) };
    try {
      const status = await fundRedpacket(redpacketId, payment, FOREGROUND_MS);
      await dropFunding(userId, redpacketId);
      void queryClient.invalidateQueries({ queryKey: ['wallet'] });
      return status;
    } catch (error) {
      if (!isFinalRefusal(error)) return 'waiting';
      await dropFunding(userId, redpacketId);
      if (isSignedIn(userId)) tellRefusal(funding);
      return 'refused';
    }
  },
  (userId, { redpacketId }) => `${userId}:${redpacketId}`,
);

const pause = (milliseconds: number) =>
  new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

async function reportAll(userId: string): Promise<boolean> {
  let isDone = true;
  for (const funding of (await fundingsOf(userId)).reverse()) {
    if (isPaidFor(funding)) {
      if ((await reportFunding(userId, funding)) === 'waiting') isDone = false;
    } else if (Date.now() - funding.createdAt > UNPAID_MS) {
      await dropFunding(userId, funding.redpacketId);
    }
  }
  return isDone;
}

const resume = singleFlight(
  async (userId: string) => {
    for (const wait of [0, ...WAITS_MS]) {
      await pause(wait);
      if (!isSignedIn(userId) || (await reportAll(userId))) return;
    }
  },
  (userId) => userId,
);

/** Finishes what was paid while the app, the network or the service was gone. */
export async function resumeFundings(): Promise<void> {
  const userId = currentAuthRef.current?.im.userId;
  if (userId) await resume(userId);
}

// A wallet's answer without its page: it belongs to the red packet whose hand-off it names.
registerLateAnswer(async ({ state, signedTx, txHash }) => {
  const userId = currentAuthRef.current?.im.userId;
  if (!userId) return false;
  const funding = (await fundingsOf(userId)).find((one) => one.state === state);
  if (!funding) return false;
  await keepFunding(userId, { ...funding, signedTx, txHash });
  void resumeFundings();
  return true;
});
