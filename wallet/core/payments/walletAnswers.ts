import * as z from 'zod/mini';
import { errorText } from '@/foundation/errors/errorText';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { t } from '@/foundation/i18n/texts';
import { count, id, listOf, maybeId } from '@/foundation/schemas/schemas';
import { myId } from '@/foundation/session/perAccount';
import { deviceRecord, recordBy } from '@/foundation/storage/storedRecord';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { LATE_PAYMENT_MS } from '../handoff/handoff';
import { changeUnsigned, findPayment, forgetOldNotes, warn, type Payment } from './payments';

const answer = z.object({ state: id, signedTx: maybeId, txHash: maybeId, cameAt: count });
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

/** Before anything else is done with it: it comes once, and the app may be closed at any moment. */
export const keepAnswer = (came: Omit<Answer, 'cameAt'>): Promise<void> =>
  change(came.state, [{ ...came, cameAt: Date.now() }]);

/** Once its payment has it. Where that fails it is taken up once more, which changes nothing. */
export const forgetAnswer = (state: string): Promise<void> =>
  change(state, []).catch(warn('forgetting an answer'));

/** Only what was asked for is sent, and only while somebody expects it. */
async function mayBeSent({ isGivenUp, createdAt, rawTx, from }: Payment, signedTx: string) {
  if (isGivenUp || Date.now() - createdAt > LATE_PAYMENT_MS) {
    showToast({ type: 'info', text1: t('assets.transferSignedButAbandoned') });
    return false;
  }
  if (!rawTx) return true;
  const { checkSigned } = await import('../signing/transactionChecks');
  try {
    checkSigned(rawTx, signedTx, from);
    return true;
  } catch (error) {
    showToast({ type: 'error', text1: errorText(error, 'walletError.signFailed') });
    return false;
  }
}

async function takeUp({ state, signedTx, txHash }: Answer): Promise<void> {
  const place = await findPayment(state);
  // Somebody else's: it waits until they are back.
  if (!place) return;
  const { payments, found } = place;
  const isPaid = !!txHash || (await mayBeSent(found, signedTx ?? ''));
  await changeUnsigned(payments, state, (one) =>
    isPaid ? { ...one, signedTx, txHash } : undefined,
  );
  await forgetAnswer(state);
}

const inTurn = serialQueue();

/** Hands answers whose page is gone to the payments that they belong to. Taking one up twice changes nothing. */
export const takeUpAnswers = (): Promise<void> =>
  inTurn(async () => {
    if (!myId()) return;
    for (const one of (await record.read())?.answers ?? []) {
      await takeUp(one).catch(warn('taking an answer up'));
    }
    await forgetOldNotes().catch(warn('forgetting old payments'));
  });
