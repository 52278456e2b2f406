import { t } from '@/foundation/i18n/texts';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { isHex } from '@/platform/wallets/evm';
import { findPending, forgetPending } from '../handoff/pendingHandoffs';
import type { WalletReturn } from '../handoff/returnLinks';
import { finishLateTransfer, retryLateTransfer, type LateAnswer } from '../transfer/lateTransfers';
import { dropTransfer } from '../transfer/pendingTransfer';
import { checkSigned } from './transactionChecks';

type TakeLateAnswer = (answer: LateAnswer, payerId: string) => Promise<boolean>;
const others = new Set<TakeLateAnswer>();

/** For payments that are no transfers, such as a red packet's: true when the answer was theirs. */
export function registerLateAnswer(take: TakeLateAnswer): () => void {
  others.add(take);
  return () => void others.delete(take);
}

async function offer(takers: readonly TakeLateAnswer[], ...answer: Parameters<TakeLateAnswer>) {
  for (const take of takers) if (await take(...answer)) return true;
  return false;
}

/** One that came before the session was restored, or before its taker was there. */
let waiting: WalletReturn | undefined;

/** A payment's answer without its page: it finishes what it was asked for, and nothing else. */
export async function takeLatePayment(back: WalletReturn): Promise<void> {
  const { app, state, answer } = back;
  const present = currentAuthRef.current?.im.userId;
  if (!present) {
    waiting = back;
    return;
  }
  const pending = await findPending('sign', app, state);
  if (answer.type !== 'signed') return forgetPending('sign', app, state);
  const given = { state, signedTx: answer.signedTx, txHash: answer.txHash };
  if (!pending) {
    if (answer.txHash) await offer([...others], given, present);
    return;
  }
  if (pending.isGivenUp && !answer.txHash) {
    await forgetPending('sign', app, state);
    await dropTransfer(state);
    showToast({ type: 'info', text1: t('assets.transferSignedButAbandoned') });
    return;
  }
  const { rawTx, expectedFrom } = pending;
  const isSigned = !answer.txHash && answer.signedTx;
  if (isSigned && rawTx && isHex(rawTx) && expectedFrom) checkSigned(rawTx, isSigned, expectedFrom);
  const isTaken = await offer([finishLateTransfer, ...others], given, pending.userId ?? present);
  if (isTaken) return forgetPending('sign', app, state);
  waiting = back;
}

/** When somebody is signed in again, the app is back in front, or a new taker is there. */
export async function retryLatePayments(): Promise<void> {
  const back = waiting;
  waiting = undefined;
  if (back) await takeLatePayment(back);
  await retryLateTransfer();
}
