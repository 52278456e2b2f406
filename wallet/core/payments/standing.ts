import * as z from 'zod/mini';
import { count, id, listOf, maybeId } from '@/foundation/schemas/schemas';
import { LATE_PAYMENT_MS } from '@/wallet/core/handoff/handoff';

const flag = z.catch(z.optional(z.boolean()), undefined);

/** The payer had read that it may or may not have been sent. */
const wasUnsure = flag;

const asked = z.object({
  step: z.literal('asked'),
  /** The id of the request in the wallet's session, by which another run of the app asks for the answer again. */
  request: maybeId,
  /** The payment page was left: a later signature isn't sent, but a payment that the wallet has sent counts. */
  isLeft: flag,
  /** The payer has read that the payment may or may not have been sent. */
  isTold: flag,
  /** Hashes of other payments: the wallet's history shows them, too. */
  others: listOf(id),
});
const signed = z.object({
  step: z.literal('signed'),
  signedTx: id,
  /** When the payer has last confirmed that it should go out. */
  wantedAt: count,
  wasUnsure,
});

export const standing = z.discriminatedUnion('step', [
  /** No wallet has been asked: nothing can have been paid. */
  z.object({ step: z.literal('noted') }),
  /** A wallet has been asked, and may send it itself. */
  asked,
  /** Still to be sent by the app. The same bytes never pay twice. */
  signed,
  /**
   * Sent by the wallet. The service and the receiver have still to be told; or told again, where they know it by
   * another hash.
   */
  z.object({
    step: z.literal('sent'),
    txHash: id,
    replaces: maybeId,
    wasUnsure,
  }),
]);

/** The state of a payment, from before its wallet is asked until service and receiver know of it. */
export type Standing = z.infer<typeof standing>;

/** The end of a payment of which nothing was sent. */
export interface Ended {
  step: 'ended';
  by:
    | 'refusal'
    /** The payer has left before a wallet was asked. */
    | 'leaving'
    /** The wallet has signed too late, or after the payer had left. */
    | 'lateSignature'
    /** The payer was asked whether it should still go out, and has said no. */
    | 'word';
}

export type PaymentEvent =
  /** The wallet is being asked; sent again with the id of the request, where the wallet has a session. */
  | { type: 'asked'; request?: string }
  | { type: 'signed'; signedTx: string; at: number; notedAt: number }
  | { type: 'sent'; txHash: string }
  /** The wallet has paid nothing, and will not. */
  | { type: 'refused' }
  /** The payer has closed the page, signed out or paid again. */
  | { type: 'left' }
  | { type: 'told' }
  /** The payer's answers to whether a late payment should still go out. */
  | { type: 'wanted'; at: number }
  | { type: 'unwanted' }
  /** Another payment has this hash. */
  | { type: 'otherSent'; txHash: string };

const ended = (by: Ended['by']): Ended => ({ step: 'ended', by });

/** Events that don't apply to the state of a payment leave it as it is. */
export function nextStanding(now: Standing, event: PaymentEvent): Standing | Ended {
  if (now.step === 'sent') return now;
  if (now.step === 'signed') {
    if (event.type === 'unwanted') return ended('word');
    return event.type === 'wanted' ? { ...now, wantedAt: event.at } : now;
  }
  const before = now.step === 'asked' ? now : undefined;
  switch (event.type) {
    case 'asked':
      return { step: 'asked', others: [], ...before, request: event.request ?? before?.request };
    case 'signed': {
      const isExpected = !before?.isLeft && event.at - event.notedAt <= LATE_PAYMENT_MS;
      if (!isExpected) return ended('lateSignature');
      const { signedTx, at: wantedAt } = event;
      return { step: 'signed', signedTx, wantedAt, wasUnsure: before?.isTold };
    }
    case 'sent':
      // A search that began earlier may take another payment for this one.
      if (before?.others.includes(event.txHash)) return before;
      return { step: 'sent', txHash: event.txHash, wasUnsure: before?.isTold };
    case 'refused':
      return ended('refusal');
    case 'left':
      return before ? { ...before, isLeft: true } : ended('leaving');
    case 'told':
      return before ? { ...before, isTold: true } : now;
    case 'otherSent':
      return before ? { ...before, others: [...before.others, event.txHash] } : now;
    default:
      return now;
  }
}

/** The wallet was asked, and its answer hasn't come. */
export const isAwaited = (now: Standing): boolean => now.step === 'asked';

/** As `isAwaited`, and the payer hasn't been told. */
export const isUnsure = (now: Standing): boolean => now.step === 'asked' && !now.isTold;

/** Signed or sent payments can't be taken back: the chain, the service and the receiver have to hear of them. */
export type Made = Extract<Standing, { step: 'signed' | 'sent' }>;
export const isMade = (now: Standing): now is Made => now.step === 'signed' || now.step === 'sent';

/** Whether a payment may go out without asking the payer again, who may have paid in another way after a long time. */
export const needsNoConfirmation = (now: Standing, at: number): boolean =>
  now.step === 'sent' || (now.step === 'signed' && at - now.wantedAt <= LATE_PAYMENT_MS);

/** The state of a payment as earlier versions of the app stored it. */
const earlier = z.object({
  createdAt: count,
  isAsked: flag,
  isGivenUp: flag,
  request: maybeId,
  isTold: flag,
  signedTx: maybeId,
  txHash: maybeId,
});

export function readEarlierStanding(stored: unknown): Standing | undefined {
  const { success, data } = earlier.safeParse(stored);
  if (!success) return undefined;
  const { createdAt, isAsked, isGivenUp, request, isTold, signedTx, txHash } = data;
  if (txHash) return { step: 'sent', txHash };
  if (signedTx) return { step: 'signed', signedTx, wantedAt: createdAt };
  // Some versions haven't stored whether a wallet was asked. Payers who left before that have nothing to hear.
  const isKnown = isTold || (isGivenUp && !isAsked) || undefined;
  return { step: 'asked', request, isLeft: isGivenUp, isTold: isKnown, others: [] };
}
