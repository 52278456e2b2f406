import { serialQueue } from '@/foundation/flow/serialQueue';
import { t } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { isHex } from '@/platform/wallets/evm';
import { findPending, forgetPending, pendingHandoffs } from '../handoff/pendingHandoffs';
import type { WalletApp, WalletReturn } from '../handoff/returnLinks';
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

/** What a wallet has paid for a hand-off that another one has followed since: nothing else on the device knows it. */
const unplaced = new Map<string, LateAnswer>();

const inTurn = serialQueue();

/** Finishes what was asked for, and nothing else. What can't be finished yet stays where it is. */
const finish = (app: WalletApp, answer: LateAnswer): Promise<void> =>
  inTurn(async () => {
    const { state, signedTx, txHash } = answer;
    const present = myId();
    const pending = await findPending('sign', app, state);
    if (!pending && txHash) unplaced.set(state, answer);
    if (!present) return;
    if (!pending) {
      if (txHash && (await offer([...others], answer, present))) unplaced.delete(state);
      return;
    }
    if (pending.isGivenUp && !txHash) {
      await forgetPending('sign', app, state);
      await dropTransfer(state);
      showToast({ type: 'info', text1: t('assets.transferSignedButAbandoned') });
      return;
    }
    const { rawTx, expectedFrom } = pending;
    if (!txHash && signedTx && rawTx && isHex(rawTx) && expectedFrom) {
      try {
        checkSigned(rawTx, signedTx, expectedFrom);
      } catch (error) {
        await forgetPending('sign', app, state);
        throw error;
      }
    }
    const isTaken = await offer([finishLateTransfer, ...others], answer, pending.userId ?? present);
    if (isTaken) await forgetPending('sign', app, state);
  });

/** A payment's answer without its page; the hand-off's record holds it by now. */
export async function takeLatePayment({ app, state, answer }: WalletReturn): Promise<void> {
  if (answer.type !== 'signed') return forgetPending('sign', app, state);
  await finish(app, { state, signedTx: answer.signedTx, txHash: answer.txHash });
}

/** When somebody is signed in again, the app is back in front, or a new taker is there. */
export async function retryLatePayments(): Promise<void> {
  const waiting: [WalletApp, LateAnswer][] = [...unplaced.values()].map((one) => ['okx', one]);
  for (const app of ['okx', 'tp'] as const) {
    const { state, signedTx, txHash } = (await pendingHandoffs.sign[app].read()) ?? {};
    if (state && (signedTx || txHash)) waiting.push([app, { state, signedTx, txHash }]);
  }
  for (const [app, answer] of waiting) {
    await finish(app, answer).catch((error: unknown) =>
      console.warn('[wallet] late answer:', String(error)),
    );
  }
  await retryLateTransfer();
}
