import * as z from 'zod/mini';
import { errorText } from '@/foundation/errors/errorText';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { t } from '@/foundation/i18n/texts';
import { count, id, listOf, maybeId } from '@/foundation/schemas/schemas';
import { myId } from '@/foundation/session/perAccount';
import { deviceRecord, recordBy } from '@/foundation/storage/storedRecord';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { onForeground } from '@/platform/device/appState';
import { LATE_PAYMENT_MS } from '@/wallet/core/handoff/handoff';
import { mayStillBePaid } from '@/wallet/core/walletError';
import { findSentTransaction, readPayments } from './findSentTransaction';
import { alertUnsurePayments } from './paymentAlerts';
import {
  advancePayment,
  activePaymentStates,
  findPayments,
  deleteStalePayments,
  hashOfMade,
  isNoted,
  logWalletFailure,
  type FoundPayment,
  type Payment,
} from './payments';
import { isAwaited, isMade, isUnsure, nextStanding, type PaymentEvent } from './standing';

const answer = z.object({
  state: id,
  signedTx: maybeId,
  txHash: maybeId,
  /** Why the wallet has paid nothing, as a text for the user; empty when they have refused. */
  refusal: z.catch(z.optional(z.string()), undefined),
  cameAt: count,
});
type Answer = z.infer<typeof answer>;

const record = deviceRecord(
  'vorna_wallet_answers',
  recordBy<{ answers: Answer[] }>(z.object({ answers: listOf(answer) })),
);
const KEPT_FOR_MS = 30 * 86_400_000;

const changeStoredAnswers = (state: string, fresh: Answer[]) =>
  record.update((known) => {
    const isKept = (one: Answer) => one.state !== state && Date.now() - one.cameAt < KEPT_FOR_MS;
    const answers = [...(known?.answers ?? []).filter(isKept), ...fresh];
    return answers.length > 0 ? { answers } : undefined;
  });

/** Answers that a full device can't store. */
const unkept = new Map<string, Answer>();

/**
 * Stores a wallet's answer before anything else happens to it: it comes once, and the app may be closed at any moment.
 * Only for payments that are known here: anybody can open a link that looks like an answer, and would fill the device.
 */
export async function storeWalletAnswer(came: Omit<Answer, 'cameAt'>): Promise<void> {
  if (!(await isNoted(came.state).catch(() => true))) return;
  const fresh = { ...came, cameAt: Date.now() };
  await changeStoredAnswers(came.state, [fresh]).catch((error: unknown) => {
    unkept.set(came.state, fresh);
    logWalletFailure('keeping an answer')(error);
  });
}

/** Deletes an answer once its payment has it. If that fails the answer is applied once more, which changes nothing. */
export function deleteWalletAnswer(state: string): Promise<void> {
  unkept.delete(state);
  return changeStoredAnswers(state, []).catch(logWalletFailure('forgetting an answer'));
}

export const loadChecks = () => import('@/wallet/core/signing/transactionChecks');

/** Turns a wallet's answer into an event for its payment, and shows the user a refusal. */
async function eventOf(
  { rawTx, from, createdAt }: Payment,
  { signedTx, txHash, refusal }: Answer,
): Promise<PaymentEvent> {
  if (txHash) return { type: 'sent', txHash };
  if (refusal) showToast({ type: 'error', text1: refusal });
  if (!signedTx) return { type: 'refused' };
  // Stored by an earlier version, without the transaction to check the signed one against: it counts as too late.
  if (!rawTx) return { type: 'signed', signedTx, at: Date.now(), notedAt: 0 };
  const { verifySignedTransaction } = await loadChecks();
  try {
    verifySignedTransaction(rawTx, signedTx, from);
    return { type: 'signed', signedTx, at: Date.now(), notedAt: createdAt };
  } catch (error) {
    showToast({ type: 'error', text1: errorText(error, 'walletError.signFailed') });
    return { type: 'refused' };
  }
}

/** Applies a stored answer to its payment. Returns the payment when the wallet has sent it. */
async function applyWalletAnswer(me: string, came: Answer): Promise<FoundPayment | undefined> {
  const { state } = came;
  // The payment page still waits, and gets the answer itself.
  if (activePaymentStates.has(state)) return undefined;
  const [place] = await findPayments((one) => one.state === state);
  // Answers for another account's payments wait until that account is back.
  if (!place) {
    if (!(await isNoted(state))) await deleteWalletAnswer(state);
    return undefined;
  }
  const { payments, found } = place;
  // An earlier run of the app has applied the answer, but had no time to delete it.
  if (isMade(found.standing)) {
    await deleteWalletAnswer(state);
    return undefined;
  }
  const event = await eventOf(found, came);
  const reached = nextStanding(found.standing, event);
  if (reached.step === 'ended' && reached.by === 'lateSignature') {
    showToast({ type: 'info', text1: t('assets.transferSignedButAbandoned') });
  }
  await advancePayment(payments, found, event, me).catch(async (error: unknown) => {
    if (reached.step === 'ended') throw error;
    // A full device must not keep the payment from being sent.
    await payments.deliver({ ...found, standing: reached }, me);
  });
  await deleteWalletAnswer(state);
  return reached.step === 'sent' ? place : undefined;
}

/** Asks a wallet with a session for its answer again; the other wallets come back by a link. */
const awaitSessionAnswer = singleFlight(
  async (request: string, { payments, found }: FoundPayment): Promise<void> => {
    const me = myId();
    try {
      const { resumeWalletRequest } = await import('@/wallet/core/signing/sendWithWalletSession');
      const { txHash } = await resumeWalletRequest(request);
      await storeWalletAnswer({ state: found.state ?? '', txHash });
      await applyWalletAnswers();
    } catch (error) {
      if (!mayStillBePaid(error)) await advancePayment(payments, found, { type: 'refused' }, me);
    }
  },
  (request) => request,
);

const inTurn = serialQueue();

/** Applies stored wallet answers whose payment page is gone. Applying one twice changes nothing. */
export const applyWalletAnswers = (): Promise<void> =>
  inTurn(async () => {
    const me = myId();
    if (!me) return;
    const kept = (await record.read())?.answers ?? [];
    for (const one of [...kept, ...unkept.values()]) {
      await applyWalletAnswer(me, one).catch(logWalletFailure('taking an answer up'));
    }
    for (const one of await findAwaited()) {
      const { standing } = one.found;
      if (standing.step !== 'asked' || !standing.request) continue;
      void awaitSessionAnswer(standing.request, one).catch(logWalletFailure('an answer'));
    }
    await deleteStalePayments();
  }).catch(logWalletFailure('taking answers up'));

const findAwaited = () =>
  findPayments(({ standing, state }) => isAwaited(standing) && !activePaymentStates.has(state));

/**
 * Finds unanswered payments in the wallet's history, as after the page was reloaded and the wallet could not answer.
 * Returns those that turn out to be sent.
 */
export const searchWalletHistories = singleFlight(async (): Promise<FoundPayment[]> => {
  const me = myId();
  const made: FoundPayment[] = [];
  // Those that are still being sent, as after a restart: once they are, the others know their hashes.
  const sending = (await findPayments(() => true)).map(({ found }) => found.standing);
  // An unreadable one keeps no payer from the next payment.
  const taken = await Promise.all(
    sending.filter(isMade).map((one) => hashOfMade(one).catch(() => '')),
  );
  const awaited = me ? await findAwaited() : [];
  // Of equal payments the wallet has made the one that it was asked for last: an earlier one was given up.
  awaited.sort((one, other) => other.found.createdAt - one.found.createdAt);
  // All are read at once: a history that hangs costs whoever pays again the same time for one payment as for many.
  const looks = awaited.map(({ found }) => ({ found, reading: readPayments(found) }));
  for (const { found, reading } of looks) {
    const { state, standing } = found;
    const others = [...taken, ...(standing.step === 'asked' ? standing.others : [])];
    const txHash = await findSentTransaction(found, others, reading).catch(
      logWalletFailure('a search'),
    );
    // The history may show a payment that is being made right now.
    if (!me || !state || !txHash || activePaymentStates.size > 0) continue;
    taken.push(txHash);
    const paid = await inTurn(() => applyWalletAnswer(me, { state, txHash, cameAt: Date.now() }));
    if (paid) made.push(paid);
  }
  return made;
});

const FIRST_WAIT_MS = 3000;
const LONGEST_WAIT_MS = 60_000;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Nothing tells when a wallet's history changes, so it is read again while an answer can be expected. */
export async function pollWalletHistories(wait = FIRST_WAIT_MS): Promise<void> {
  clearTimeout(timer);
  await searchWalletHistories().catch(logWalletFailure('searching'));
  const isExpected = ({ found }: FoundPayment) => Date.now() - found.createdAt <= LATE_PAYMENT_MS;
  if (!(await findAwaited()).some(isExpected)) return;
  clearTimeout(timer);
  const again = () => void pollWalletHistories(Math.min(wait * 2, LONGEST_WAIT_MS));
  timer = setTimeout(again, wait);
}

/** How long wallets may take to answer after the start, before the user is told that payments are unsure. */
const ANSWERS_COME_MS = 10_000;

/** Continues the payments that an earlier run of the app has left, and tells the user of the unsure ones. */
export function resumePayments(): () => void {
  const takeUp = () => void applyWalletAnswers().then(() => pollWalletHistories());
  const tell = async () =>
    alertUnsurePayments((await findAwaited()).filter(({ found }) => isUnsure(found.standing)));
  takeUp();
  const telling = setTimeout(
    () => void tell().catch(logWalletFailure('telling of payments')),
    ANSWERS_COME_MS,
  );
  const stopHearing = onForeground(takeUp);
  return () => {
    clearTimeout(telling);
    clearTimeout(timer);
    stopHearing();
  };
}
