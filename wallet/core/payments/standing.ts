import * as z from 'zod/mini';
import { count, id, listOf, maybeId } from '@/foundation/schemas/schemas';
import { LATE_PAYMENT_MS } from '../handoff/handoff';

const flag = z.catch(z.optional(z.boolean()), undefined);

const asked = z.object({
  step: z.literal('asked'),
  /** By which a wallet with a session is asked for its answer again, also in another run of the app. */
  request: maybeId,
  /** Its page was left: what is only signed isn't sent any more, but what the wallet has sent is paid. */
  isLeft: flag,
  /** Its payer has read that nobody knows whether it was sent. */
  isTold: flag,
  /** Hashes of other payments: the wallet's history shows them, too. */
  others: listOf(id),
});
const signed = z.object({
  step: z.literal('signed'),
  signedTx: id,
  /** When its payer has last wanted it to go out. */
  wantedAt: count,
});

export const standing = z.discriminatedUnion('step', [
  /** No wallet has been asked: nothing can have been paid. */
  z.object({ step: z.literal('noted') }),
  /** A wallet has it, and may send it itself. */
  asked,
  /** Still to be sent by the app. The same bytes never pay twice. */
  signed,
  /** By the wallet. Those concerned have still to hear of it; or once more, where they know it by another hash. */
  z.object({ step: z.literal('sent'), txHash: id, replaces: maybeId }),
]);

/** How a payment stands, from before its wallet is asked until everybody knows of it. */
export type Standing = z.infer<typeof standing>;

/** What ends a payment of which nothing was sent. */
export interface Ended {
  step: 'ended';
  by:
    | 'refusal'
    /** Its payer has left before a wallet was asked. */
    | 'leaving'
    /** The wallet has signed what nobody expected any more. */
    | 'lateSignature'
    /** Its payer has been asked, and doesn't want it any more. */
    | 'word';
}

export type PaymentEvent =
  /** Its wallet gets it now; once more with the name of the request, where it has one. */
  | { type: 'asked'; request?: string }
  | { type: 'signed'; signedTx: string; at: number; notedAt: number }
  | { type: 'sent'; txHash: string }
  /** The wallet has paid nothing, and will not. */
  | { type: 'refused' }
  /** Its payer has closed the page, signed out or paid again. */
  | { type: 'left' }
  | { type: 'told' }
  /** The answers of a payer who was asked whether it should still go out. */
  | { type: 'wanted'; at: number }
  | { type: 'unwanted' }
  /** Another payment has this hash. */
  | { type: 'otherSent'; txHash: string };

const ended = (by: Ended['by']): Ended => ({ step: 'ended', by });

/** An event that means nothing to a payment leaves it as it is. */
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
      return { step: 'signed', signedTx: event.signedTx, wantedAt: event.at };
    }
    case 'sent':
      return { step: 'sent', txHash: event.txHash };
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

/** Nobody here knows yet what its wallet does with it. */
export const isAwaited = (now: Standing): boolean => now.step === 'asked';

/** As `isAwaited`, and its payer hasn't read so. */
export const isUnsure = (now: Standing): boolean => now.step === 'asked' && !now.isTold;

/** It can't be taken back any more: the chain, the service and its receiver have to hear of it. */
export type Made = Extract<Standing, { step: 'signed' | 'sent' }>;
export const isMade = (now: Standing): now is Made => now.step === 'signed' || now.step === 'sent';

/** Without another word of its payer. Whoever comes back much later may have paid in another way. */
export const needsNoConfirmation = (now: Standing, at: number): boolean =>
  now.step === 'sent' || (now.step === 'signed' && at - now.wantedAt <= LATE_PAYMENT_MS);

/** The seven fields in which earlier versions of the app have noted the same. */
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
  // Not all of them have noted that a wallet was asked. Whoever has left before that has nothing to hear.
  const isKnown = isTold || (isGivenUp && !isAsked) || undefined;
  return { step: 'asked', request, isLeft: isGivenUp, isTold: isKnown, others: [] };
}
