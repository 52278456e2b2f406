import { errorReason } from '@/foundation/errors/errorReason';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { PermanentlyRefusedError } from '@/foundation/outbox/outbox';
import { myId } from '@/foundation/session/perAccount';
import { randomHex } from '@/platform/device/random';
import type { SignTransactionResult } from '@/wallet/core/signing/signing.types';
import { signTransactionRaw } from '@/wallet/core/signing/signTransactionRaw';
import { mayStillBePaid, WalletError } from '@/wallet/core/walletError';
import { alertUnsurePayments } from './paymentAlerts';
import { requireSession, type Payer } from './payer';
import { noteTold } from './sentPayments';
import {
  advancePayment,
  activePaymentStates,
  findPayments,
  abandonUnansweredPayments,
  logWalletFailure,
  type FoundPayment,
  type Payment,
  type Payments,
} from './payments';
import { isUnsure, type Made, type Standing } from './standing';
import { pollWalletHistories, deleteWalletAnswer, applyWalletAnswers } from './walletAnswers';

interface Signing extends Payer {
  rawTx: string;
  /** False once the user has left the payment. */
  isWanted(): boolean;
  /** From here on it can't be taken back. */
  onSigned?(): void;
}

/** The first state of a payment, before its wallet is asked. */
export const newPaymentNote = () => ({
  createdAt: Date.now(),
  standing: { step: 'noted' } satisfies Standing,
});

const standingAfterSigning = (signed: SignTransactionResult): Made =>
  'txHash' in signed
    ? { step: 'sent', txHash: signed.txHash }
    : { step: 'signed', signedTx: signed.signedTx, wantedAt: Date.now() };

const LOOK_MS = 2000;

/** Ends a payment that the wallet hasn't answered. Its record stays as long as the wallet may still pay. */
async function endUnsigned({ payments, found }: FoundPayment, error: unknown, userId: string) {
  const { state = '' } = found;
  const isOpen = mayStillBePaid(error);
  const isLeft = errorReason(error) === 'cancelled';
  if (isLeft || !isOpen) {
    // A full device may fail to note this: the payer still has to hear how the payment itself stands.
    const event = { type: isLeft ? 'left' : 'refused' } as const;
    await advancePayment(payments, found, event, userId).catch(
      logWalletFailure('changing a payment'),
    );
  }
  activePaymentStates.delete(state);
  if (!isOpen) return deleteWalletAnswer(state);
  // Users who left the page and signed all the same are told here that nothing was sent.
  const looking = applyWalletAnswers().then(() => pollWalletHistories());
  if (isLeft) return;
  // The wallet's history may know at once.
  await withTimeout(looking, LOOK_MS).catch(() => undefined);
  // Users who have signed out are told when they are back.
  if (myId() !== userId) return;
  const isStillUnsure = (one: Payment) => one.state === state && isUnsure(one.standing);
  alertUnsurePayments(await findPayments(isStillUnsure).catch(() => [{ payments, found }]));
}

/**
 * Has a wallet sign a payment, sends it, and returns the answer to the first try. The payment is stored at every step:
 * before the wallet is asked, with the wallet's answer before anything is sent, and until it has arrived. Fails with
 * `WalletSignResultUnknown` when the wallet doesn't say whether it has paid; the payer is told here.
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
    // The session may have ended since the tap.
    if (!request) await requireSession();
    const event = { type: 'asked', request } as const;
    const reached = await advancePayment(payments, noted, event, userId).catch(failNoting);
    // The payer has begun another payment meanwhile, or has signed out.
    if (reached?.step !== 'asked') throw new WalletError('cancelled');
    // The payer has left the page while that was stored: the wallet isn't opened.
    if (!request && !isWanted()) throw new WalletError('signCancelled');
  };
  const sign = async () => {
    if (!isWanted()) throw new WalletError('cancelled');
    const signed = await signTransactionRaw(rawTx, { ...payer, state, isWanted, onAsking });
    // A payment that is signed but not sent can still be cancelled.
    if (!('txHash' in signed) && !isWanted()) throw new WalletError('cancelled');
    return signed;
  };
  const signed = await sign().catch(async (error: unknown) => {
    await endUnsigned({ payments, found: noted }, error, userId);
    throw error;
  });
  onSigned?.();
  const standing = standingAfterSigning(signed);
  try {
    const answer = await payments.deliver({ ...noted, standing }, userId);
    await deleteWalletAnswer(state);
    return answer;
  } catch (error) {
    activePaymentStates.delete(state);
    if (error instanceof PermanentlyRefusedError) {
      await deleteWalletAnswer(state);
      throw error;
    }
    // Deletes the stored answer if the payment's record has it too: on a full device the answer may be all there is.
    await applyWalletAnswers();
    // The payment is stored and will be sent again, so the payer must not be told to pay once more.
    throw new WalletError('stillToSend', {}, error);
  } finally {
    activePaymentStates.delete(state);
    // The page is still open, and shows how its payment has ended.
    if (isWanted()) noteTold([{ state }], 'sent');
  }
}
