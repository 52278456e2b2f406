import { errorReason } from '@/foundation/errors/errorReason';
import { errorText } from '@/foundation/errors/errorText';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { t } from '@/foundation/i18n/texts';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { showToast } from '@/foundation/ui/toasts/toasts';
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
    if (transfer?.state !== state || transfer.userId !== currentAuthRef.current?.im.userId) {
      return false;
    }
    if (Date.now() - transfer.createdAt > LATE_PAYMENT_MS) {
      await dropTransfer(state);
      return false;
    }
    const answered = { ...transfer, ...(signedTx && { signedTx }) };
    if (!txHash) await keepTransfer(answered);
    await finish(answered, txHash);
    return true;
  });

/** For the moments at which the network may be back. */
export const retryLateTransfer = (): Promise<void> =>
  inTurn(async () => {
    void resumeReports();
    const transfer = await readPendingTransfer();
    const isOwn = transfer?.userId === currentAuthRef.current?.im.userId;
    if (transfer?.signedTx && isOwn) await finish(transfer);
  });
