import { errorReason } from '@/foundation/errors/errorReason';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { PermanentlyRefusedError } from '@/foundation/outbox/outbox';
import { myId } from '@/foundation/session/perAccount';
import { randomHex } from '@/platform/device/random';
import type { SignTransactionResult } from '../signing/signing.types';
import { signTransactionRaw } from '../signing/signTransactionRaw';
import { mayStillBePaid, WalletError } from '../walletError';
import { alertUnsurePayments } from './paymentAlerts';
import { requireSession, type Payer } from './payer';
import {
  advancePayment,
  activePaymentStates,
  findPayments,
  excludeHashFromOthers,
  abandonUnansweredPayments,
  logWalletFailure,
  type FoundPayment,
  type Payment,
  type Payments,
} from './payments';
import { isUnsure, type Standing } from './standing';
import { pollWalletHistories, deleteWalletAnswer, applyWalletAnswers } from './walletAnswers';

interface Signing extends Payer {
  rawTx: string;
  /** False once the user has left the payment. */
  isWanted(): boolean;
  /** From here on it can't be taken back. */
  onSigned?(): void;
}

/** Before its wallet is asked. */
export const newPaymentNote = () => ({
  createdAt: Date.now(),
  standing: { step: 'noted' } satisfies Standing,
});

const standingAfterSigning = (signed: SignTransactionResult): Standing =>
  'txHash' in signed
    ? { step: 'sent', txHash: signed.txHash }
    : { step: 'signed', signedTx: signed.signedTx, wantedAt: Date.now() };

const LOOK_MS = 2000;

/** Without an answer from the wallet. Its note stays as long as the wallet may still pay, and tells then what for. */
async function endUnsigned({ payments, found }: FoundPayment, error: unknown, userId: string) {
  const { state = '' } = found;
  const isOpen = mayStillBePaid(error);
  const isLeft = errorReason(error) === 'cancelled';
  if (isLeft || !isOpen) {
    // Whatever the device can't note: the payer has to hear how the payment itself stands.
    const event = { type: isLeft ? 'left' : 'refused' } as const;
    await advancePayment(payments, found, event, userId).catch(
      logWalletFailure('changing a payment'),
    );
  }
  activePaymentStates.delete(state);
  if (!isOpen) return deleteWalletAnswer(state);
  // Whoever has left and signed all the same hears now that nothing was sent.
  const looking = applyWalletAnswers().then(() => pollWalletHistories());
  if (isLeft) return;
  // The wallet's history may know at once.
  await withTimeout(looking, LOOK_MS).catch(() => undefined);
  // Whoever has signed out meanwhile hears it when they are back.
  if (myId() !== userId) return;
  const isStillUnsure = (one: Payment) => one.state === state && isUnsure(one.standing);
  alertUnsurePayments(await findPayments(isStillUnsure).catch(() => [{ payments, found }]));
}

/**
 * Has a wallet sign a payment, sends it, and gives what came of the first try. It is on the device at every step:
 * noted before the wallet is asked, with the wallet's answer before anything is sent, and until it has arrived.
 * Of a wallet that doesn't say what it has done, the payer hears here: that is a `WalletSignResultUnknown`.
 */
export async function payWithWallet<P extends Payment, Answer>(
  payments: Payments<P, Answer>,
  payment: P,
  { rawTx, isWanted, onSigned, ...payer }: Signing,
): Promise<Answer> {
  const state = randomHex(16);
  const { userId } = payer;
  const noted = { ...payment, rawTx, state };
  const failNoting = (error: unknown) => {
    throw new WalletError('notNoted', {}, error);
  };
  await abandonUnansweredPayments(userId);
  activePaymentStates.add(state);
  await payments.put(noted, userId).catch(failNoting);
  const onAsking = async (request?: string) => {
    // They may have been signed out since their tap.
    if (!request) await requireSession();
    const event = { type: 'asked', request } as const;
    const reached = await advancePayment(payments, noted, event, userId).catch(failNoting);
    // Its payer has begun another one meanwhile, or has signed out.
    if (reached?.step !== 'asked') throw new WalletError('cancelled');
    // Whoever has left while that was noted: their wallet stays closed, and has nothing to pay.
    if (!request && !isWanted()) throw new WalletError('signCancelled');
  };
  const sign = async () => {
    if (!isWanted()) throw new WalletError('cancelled');
    const signed = await signTransactionRaw(rawTx, { ...payer, state, isWanted, onAsking });
    // What is only signed was never paid.
    if (!('txHash' in signed) && !isWanted()) throw new WalletError('cancelled');
    return signed;
  };
  const signed = await sign().catch(async (error: unknown) => {
    await endUnsigned({ payments, found: noted }, error, userId);
    throw error;
  });
  onSigned?.();
  if ('txHash' in signed) await excludeHashFromOthers(signed.txHash, userId);
  try {
    const answer = await payments.deliver(
      { ...noted, standing: standingAfterSigning(signed) },
      userId,
    );
    await deleteWalletAnswer(state);
    return answer;
  } catch (error) {
    activePaymentStates.delete(state);
    if (error instanceof PermanentlyRefusedError) {
      await deleteWalletAnswer(state);
      throw error;
    }
    // Forgets the wallet's answer where the note has it: a full device may have kept the answer alone.
    await applyWalletAnswers();
    // It waits on the device and is sent again, whatever has stopped it: nobody may be told to pay once more.
    throw new WalletError('stillToSend', {}, error);
  } finally {
    activePaymentStates.delete(state);
  }
}
