import * as z from 'zod/mini';
import { walletTokensKey } from '@/foundation/api/wallet/balances';
import { asRecord, asText } from '@/foundation/api/records';
import { AppError } from '@/foundation/errors/appError';
import { errorReason } from '@/foundation/errors/errorReason';
import { t } from '@/foundation/i18n/texts';
import { createOutbox } from '@/foundation/outbox/outbox';
import { queryClient } from '@/foundation/query/queryClient';
import {
  anyValue,
  count,
  flag,
  id,
  listOf,
  maybeId,
  maybeNumber,
  text,
} from '@/foundation/schemas/schemas';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { ARRIVES_WITHIN_MS, chainAnswerQuery } from '@/wallet/core/chain/chainVerdict';
import { findSuccessor, readNonce } from './findSuccessor';
import { noteNonce } from '@/wallet/core/chain/sentNonces';
import { forgetSent, isNews, noteMissing, noteSent, noteTold, sentPayments } from './sentPayments';

const followed = z.object({
  txHash: id,
  from: id,
  chainId: id,
  rawTx: maybeId,
  /** Tells the payment from equal ones, once a node has told it. */
  nonce: maybeNumber,
  sentAt: count,
  /** Shown to the payer, with the symbol. */
  amount: text,
  /** Hashes of other payments: the wallet's history shows them, too. */
  others: listOf(id),
  /** Noted by earlier versions: the chain hadn't heard of it in time. */
  isMissed: flag,
  /** The kind of payment, and its record as that kind keeps it. */
  kind: id,
  payment: anyValue,
});
type Followed = z.infer<typeof followed>;

interface Successions {
  /** Takes over the new hash of a payment that its wallet has sent anew. */
  adopt(payment: unknown, hashes: { txHash: string; replaces: string }): Promise<void>;
  /** The payment will never be made: it was cancelled in its wallet, or another one has taken its place. */
  drop(payment: unknown, isCancelled: boolean): Promise<void>;
}
const kinds = new Map<string, Successions>();

export const onReplaced = (kind: string, successions: Successions) =>
  void kinds.set(kind, successions);

const KEPT_FOR_MS = 86_400_000;
/** A network that can't be asked for so long may be gone for good. */
const ASKED_FOR_MS = 7 * KEPT_FOR_MS;
/** Earlier than a payer can read that the payment hasn't arrived. */
const LOOK_AFTER_MS = 30_000;
/** A red packet whose payment was sped up is given only once the new hash is found. */
const LOOK_AGAIN_MS = 15_000;
const LOOKS_OFTEN_FOR_MS = 600_000;

/** Hashes of payments whose payer is about to pay again. */
const inQuestion = new Set<string>();

const askChain = (one: Pick<Followed, 'chainId' | 'txHash'>, paidAtMs: number) =>
  queryClient.fetchQuery({ ...chainAnswerQuery(one, paidAtMs), staleTime: 0 });

/** The payment as its payer knows it. */
const namesOf = ({ txHash, from, amount, payment }: Followed) => ({
  state: asText(asRecord(payment).state) ?? txHash,
  from,
  amount,
});

/** Whether its payer may believe that a payment is missing. */
async function seemsMissing(one: Followed): Promise<boolean> {
  const { state } = namesOf(one);
  const known = (await sentPayments()).find((sent) => sent.state === state);
  if (known?.told === 'found') return false;
  return one.isMissed || known?.is === 'missing' || known?.told === 'missing';
}

/** Tells the payer that an earlier payment did arrive, so that they don't pay twice. */
function tellArrival(one: Followed): true {
  const names = namesOf(one);
  noteSent(names);
  showThemedAlert({
    title: t('assets.earlierPaymentTitle'),
    message: t('assets.earlierPaymentArrived', { amount: one.amount }),
    buttons: [{ text: t('common.confirm'), onPress: () => noteTold([names], 'sent') }],
    cancelable: false,
  });
  return true;
}

/**
 * Keeps the nonce while a node knows the payment: once it is replaced, none does. For a while the next payment must not
 * take it, whichever node counts; later most nodes may have given the payment up, and the next one would wait for ever.
 */
async function keepNonce(one: Followed): Promise<void> {
  const nonce = one.nonce ?? (await readNonce(one).catch(() => undefined));
  if (nonce === undefined) return;
  const isFresh = Date.now() - one.sentAt < LOOKS_OFTEN_FOR_MS;
  if (isFresh) noteNonce(Number(one.chainId), one.from, BigInt(nonce));
  if (one.nonce === null) await change(one.txHash, { nonce });
}

/**
 * Looks for a payment on the chain. A wallet that "speeds up" a payment sends it anew, and the first hash never
 * arrives. Fails until the chain has the payment under either hash, or another one in its place, and gives up after a
 * day; true when its payer had to be told that it was made.
 */
async function follow(one: Followed, isHere: () => boolean): Promise<boolean> {
  const { txHash, sentAt, kind, payment, others } = one;
  const names = namesOf(one);
  const age = Date.now() - sentAt;
  if (age < LOOKS_OFTEN_FOR_MS) lookAgain();
  const answer = age < LOOK_AFTER_MS ? 'waiting' : await askChain(one, sentAt).catch(forgetAt(age));
  const wasMissing = await seemsMissing(one);
  // The next user of this phone must neither read of this payment nor take it over.
  if (!isHere()) throw new AppError('signedOut');
  if (typeof answer !== 'string') {
    // The balances may have been read last while the payment was on its way.
    void queryClient.invalidateQueries({ queryKey: walletTokensKey });
    if (answer.hasSucceeded) return wasMissing && tellArrival(one);
    forgetSent(names.state);
    return false;
  }
  if (answer === 'waiting') {
    if (wasMissing) noteSent(names);
    await keepNonce(one);
    throw new AppError('notYet');
  }
  const successor = await findSuccessor(one, [txHash, ...others]).catch((error: unknown) =>
    console.warn('[wallet] no look for a successor:', String(error)),
  );
  if (!isHere()) throw new AppError('signedOut');
  if (successor === 'nothing' || successor === 'other') {
    forgetSent(names.state);
    await kinds.get(kind)?.drop(payment, successor === 'nothing');
    return false;
  }
  if (typeof successor === 'object') {
    await kinds.get(kind)?.adopt(payment, { ...successor, replaces: txHash });
    if (!wasMissing && !inQuestion.has(txHash)) return false;
    const made = await askChain({ ...one, ...successor }, sentAt).catch(() => undefined);
    if (!isHere()) return false;
    if (typeof made !== 'object' || made.hasSucceeded) return tellArrival(one);
    forgetSent(names.state);
    return false;
  }
  if (age < ARRIVES_WITHIN_MS) throw new AppError('notYet');
  if (age > KEPT_FOR_MS) return false;
  noteMissing(names);
  throw new AppError('missing');
}

const forgetAt = (age: number) => (error: unknown) => {
  if (age < ASKED_FOR_MS) throw error;
  return 'forgotten' as const;
};

let timer: ReturnType<typeof setTimeout> | undefined;
/** The outbox itself waits longer after each look. */
function lookAgain(): void {
  clearTimeout(timer);
  timer = setTimeout(() => void outbox.send(), LOOK_AGAIN_MS);
}

const outbox = createOutbox<Followed, boolean>({
  record: 'vorna_followed_payments',
  listName: 'payments',
  item: followed,
  keyOf: ({ txHash }) => txHash,
  send: follow,
  isPassing: () => true,
});

const change = (txHash: string, fields: Partial<Followed>) =>
  outbox.change((one) => (one.txHash === txHash ? { ...one, ...fields } : one));

/**
 * Follows a payment from the moment when its service and receiver know of it until the chain has it, in place of the
 * hash that it `replaces`.
 */
export async function followPayment(
  made: Omit<Followed, 'nonce' | 'others' | 'isMissed' | 'sentAt'>,
  replaces?: string,
): Promise<void> {
  const { txHash } = made;
  const others = (await outbox.waiting()).map((one) => one.txHash).filter((one) => one !== txHash);
  if (others.length) {
    await outbox.change((one) =>
      one.txHash === replaces
        ? undefined
        : { ...one, others: [...new Set([...one.others, txHash])] },
    );
  }
  const fresh = { nonce: null, isMissed: false, sentAt: Date.now() };
  await outbox.put({ ...made, ...fresh, others });
}

/**
 * Checks earlier payments on a network before the user pays there again, from whichever wallet. `hasArrived`: they were
 * just told that one was made after all; the `missing` ones may still arrive.
 */
export async function checkFollowedPayments(chainId: string) {
  const all = (await outbox.waiting()).filter((one) => one.chainId === chainId);
  const missing: Followed[] = [];
  const look = async (one: Followed) => {
    inQuestion.add(one.txHash);
    try {
      return await outbox.deliver(one).catch(async (error: unknown) => {
        const isDue = Date.now() - one.sentAt >= ARRIVES_WITHIN_MS;
        if (!isDue || errorReason(error) !== 'notYet') throw error;
        // The answer may be that of a look that began earlier, when the payment wasn't due yet.
        const stored = (await outbox.waiting()).find(({ txHash }) => txHash === one.txHash);
        return stored !== undefined && outbox.deliver(stored);
      });
    } catch (error) {
      if (errorReason(error) === 'missing') missing.push(one);
      return false;
    } finally {
      inQuestion.delete(one.txHash);
    }
  };
  const hasArrived = (await Promise.all(all.map(look))).includes(true);
  const states = missing.map((one) => namesOf(one).state);
  const news = (await sentPayments()).filter((one) => states.includes(one.state) && isNews(one));
  return {
    hasArrived,
    missing: news.map(({ amount }) => amount),
    onRead: () => noteTold(news, 'missing'),
  };
}
