import { AppError } from '@/foundation/errors/appError';
import { errorReason } from '@/foundation/errors/errorReason';
import { errorText } from '@/foundation/errors/errorText';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { t } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { isHex, transactionHash } from '@/platform/wallets/evm';
import { isSameAddress } from '../activeWallet';
import { LATE_PAYMENT_MS } from '../handoff/handoff';
import { broadcastSignedTx } from './broadcast';
import {
  dropTransfer,
  keepTransfer,
  readPendingTransfer,
  type PendingTransfer,
} from './pendingTransfer';
import { reportTransfer, resumeReports } from './reportTransfer';

export interface LateAnswer {
  state: string;
  signedTx?: string;
  txHash?: string;
}

/** One after another: of two answers for one hand-off, the second finds nothing to do. */
const inTurn = serialQueue();

/** Reasons that leave open whether a later try succeeds. */
const WORTH_ANOTHER_TRY = ['resultUnknown', 'nodeTimeout', 'nodeFailed', 'noNode', 'offline'];

async function finish(transfer: PendingTransfer, known?: string): Promise<void> {
  const { rpcUrls, preferUrl, signedTx = '', state } = transfer;
  let txHash = known;
  try {
    txHash ??= await broadcastSignedTx(rpcUrls, signedTx, { preferUrl });
  } catch (error) {
    // It stays until the chain has taken it or refused it for good.
    if (WORTH_ANOTHER_TRY.includes(errorReason(error) ?? '')) return;
    await dropTransfer(state);
    showToast({ type: 'error', text1: errorText(error, 'walletError.broadcastFailed') });
    return;
  }
  await reportTransfer({ ...transfer, txHash });
  await dropTransfer(state);
  showToast({ type: 'success', text1: t('walletSession.lateTransferSent') });
}

/** Takes an answer that came after its page was gone. False when it belongs to no transfer of this user. */
export const finishLateTransfer = ({ state, signedTx, txHash }: LateAnswer): Promise<boolean> =>
  inTurn(async () => {
    const transfer = await readPendingTransfer();
    if (transfer?.state !== state || transfer.userId !== myId()) {
      return false;
    }
    if (!txHash && Date.now() - transfer.createdAt > LATE_PAYMENT_MS) {
      await dropTransfer(state);
      return false;
    }
    const answered = { ...transfer, ...(signedTx && { signedTx }) };
    if (!txHash) await keepTransfer(answered);
    await finish(answered, txHash);
    return true;
  });

/**
 * Sends a payment that its wallet has signed, and tells those concerned. It stays on the device until the chain
 * has taken it or refused it for good: sending the same bytes again never pays twice.
 */
export const sendSignedTransfer = (transfer: PendingTransfer, signedTx: string): Promise<void> =>
  inTurn(async () => {
    const { rpcUrls, preferUrl, state } = transfer;
    await keepTransfer({ ...transfer, signedTx }).catch((error: unknown) =>
      console.warn('[wallet] transfer: note failed:', String(error)),
    );
    try {
      const txHash = await broadcastSignedTx(rpcUrls, signedTx, { preferUrl });
      await reportTransfer({ ...transfer, txHash });
      await dropTransfer(state);
    } catch (error) {
      // It may be on the chain: then its receiver sees the money and must learn whose it is.
      const isOpen = errorReason(error) === 'resultUnknown' && isHex(signedTx);
      if (isOpen) await reportTransfer({ ...transfer, txHash: transactionHash(signedTx) });
      else await dropTransfer(state);
      throw error;
    }
  });

/** The next payment from that wallet would take the same place on the chain, and one of the two would be lost. */
export const finishEarlierTransfer = (from: string): Promise<void> =>
  inTurn(async () => {
    const isOpen = async () => {
      const earlier = await readPendingTransfer();
      const isOwn = earlier?.userId === myId() && isSameAddress(earlier?.from, from);
      return isOwn && earlier?.signedTx ? earlier : undefined;
    };
    const earlier = await isOpen();
    if (earlier) await finish(earlier);
    if (await isOpen()) throw new AppError('unfinished', 'assets.transferUnfinished');
  });

/** For the moments at which the network may be back. */
export const retryLateTransfer = (): Promise<void> =>
  inTurn(async () => {
    void resumeReports();
    const transfer = await readPendingTransfer();
    const isOwn = transfer?.userId === myId();
    if (transfer?.signedTx && isOwn) await finish(transfer);
  });
