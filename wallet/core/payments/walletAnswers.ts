import * as z from 'zod/mini';
import { errorText } from '@/foundation/errors/errorText';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { t } from '@/foundation/i18n/texts';
import { count, id, listOf, maybeId } from '@/foundation/schemas/schemas';
import { myId } from '@/foundation/session/perAccount';
import { deviceRecord, recordBy } from '@/foundation/storage/storedRecord';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { onForeground } from '@/platform/device/appState';
import { LATE_PAYMENT_MS } from '../handoff/handoff';
import { mayStillBePaid } from '../walletError';
import { tellUnsure } from './earlierPayments';
import {
  beingPaid,
  changeUnsigned,
  findPayments,
  forgetOldNotes,
  isSigned,
  isUnsure,
  warn,
  type Found,
  type Payment,
} from './payments';

const answer = z.object({
  state: id,
  signedTx: maybeId,
  txHash: maybeId,
  /** It has paid nothing, and these words tell why; empty where its owner has refused. */
  refusal: z.catch(z.optional(z.string()), undefined),
  cameAt: count,
});
type Answer = z.infer<typeof answer>;

const record = deviceRecord(
  'vorna_wallet_answers',
  recordBy<{ answers: Answer[] }>(z.object({ answers: listOf(answer) })),
);
const KEPT_FOR_MS = 30 * 86_400_000;

const change = (state: string, fresh: Answer[]) =>
  record.update((known) => {
    const isKept = (one: Answer) => one.state !== state && Date.now() - one.cameAt < KEPT_FOR_MS;
    const answers = [...(known?.answers ?? []).filter(isKept), ...fresh];
    return answers.length > 0 ? { answers } : undefined;
  });

/** Those that a full device can't keep. */
const unkept = new Map<string, Answer>();

/** Before anything else is done with it: it comes once, and the app may be closed at any moment. */
export async function keepAnswer(came: Omit<Answer, 'cameAt'>): Promise<void> {
  const fresh = { ...came, cameAt: Date.now() };
  await change(came.state, [fresh]).catch((error: unknown) => {
    unkept.set(came.state, fresh);
    warn('keeping an answer')(error);
  });
}

/** Once its payment has it. Where that fails it is taken up once more, which changes nothing. */
export function forgetAnswer(state: string): Promise<void> {
  unkept.delete(state);
  return change(state, []).catch(warn('forgetting an answer'));
}

/** Only what was asked for is sent, and only while somebody expects it. */
async function mayBeSent({ isGivenUp, createdAt, rawTx, from }: Payment, signedTx: string) {
  // Without what was asked for, as from an earlier version of the app, nothing tells whether this is it.
  if (isGivenUp || !rawTx || Date.now() - createdAt > LATE_PAYMENT_MS) {
    showToast({ type: 'info', text1: t('assets.transferSignedButAbandoned') });
    return false;
  }
  const { checkSigned } = await import('../signing/transactionChecks');
  try {
    checkSigned(rawTx, signedTx, from);
    return true;
  } catch (error) {
    showToast({ type: 'error', text1: errorText(error, 'walletError.signFailed') });
    return false;
  }
}

async function takeUp(me: string, { state, signedTx, txHash, refusal }: Answer): Promise<void> {
  // Its page still waits, and has the answer, too.
  if (beingPaid.has(state)) return;
  const [place] = await findPayments((one) => one.state === state);
  // Somebody else's: it waits until they are back.
  if (!place) return;
  const { payments, found } = place;
  // One that is signed was taken up by a run of the app that had no time to forget the answer.
  if (!isSigned(found)) {
    const isPaid = !!txHash || (!!signedTx && (await mayBeSent(found, signedTx)));
    const paid = isPaid ? { ...found, signedTx, txHash } : undefined;
    await changeUnsigned(payments, state, () => paid, me).catch(async (error: unknown) => {
      if (!paid) throw error;
      // A full device must not keep it from being sent.
      await payments.deliver(paid, me);
    });
    if (refusal) showToast({ type: 'error', text1: refusal });
  }
  await forgetAnswer(state);
}

const followed = new Set<string>();

/** Wallets that send payments themselves are asked again by the app, where the others come back by a link. */
async function follow({ payments, found: { state = '', request = '' } }: Found): Promise<void> {
  if (followed.has(request)) return;
  followed.add(request);
  const me = myId();
  try {
    const { lateSending } = await import('../signing/signInSession');
    const { txHash } = await lateSending(request);
    await keepAnswer({ state, txHash });
    await takeUpAnswers();
  } catch (error) {
    if (!mayStillBePaid(error)) await changeUnsigned(payments, state, () => undefined, me);
    followed.delete(request);
  }
}

const inTurn = serialQueue();

/** Hands answers whose page is gone to the payments that they belong to. Taking one up twice changes nothing. */
export const takeUpAnswers = (): Promise<void> =>
  inTurn(async () => {
    const me = myId();
    if (!me) return;
    const kept = (await record.read())?.answers ?? [];
    for (const one of [...kept, ...unkept.values()]) {
      await takeUp(me, one).catch(warn('taking an answer up'));
    }
    const isAwaited = (one: Payment) =>
      !!one.request && !isSigned(one) && !beingPaid.has(one.state);
    for (const one of await findPayments(isAwaited)) void follow(one).catch(warn('an answer'));
    await forgetOldNotes();
  }).catch(warn('taking answers up'));

/** So long the answers may take that come by themselves once the app is there. */
const ANSWERS_COME_MS = 10_000;

/** For whoever is back: goes on with the payments that an earlier run of the app has left, and names the unsure ones. */
export function resumePayments(): () => void {
  const takeUp = () => void takeUpAnswers();
  const tell = async () =>
    tellUnsure(await findPayments((one) => isUnsure(one) && !beingPaid.has(one.state)));
  takeUp();
  const timer = setTimeout(() => void tell().catch(warn('telling of payments')), ANSWERS_COME_MS);
  const stopHearing = onForeground(takeUp);
  return () => {
    clearTimeout(timer);
    stopHearing();
  };
}
