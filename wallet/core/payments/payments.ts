import * as z from 'zod/mini';
import { createOutbox, type Outbox, type OutboxRules } from '@/foundation/outbox/outbox';
import { count, id, maybeId } from '@/foundation/schemas/schemas';
import { withAccount } from '@/foundation/session/perAccount';

/** What is noted of each payment before its wallet is asked, whatever it is for. */
export const paymentFields = {
  /** Under which the wallet's answer comes, also to another run of the app. */
  state: maybeId,
  /** The wallet that pays. */
  from: z.catch(id, ''),
  chainId: maybeId,
  createdAt: count,
  /** What the wallet is asked to sign. */
  rawTx: maybeId,
  /** A wallet that may send it itself has it before it. */
  isAsked: z.catch(z.optional(z.boolean()), undefined),
  /** Its page was left: what is only signed isn't sent any more, but what the wallet has sent is paid. */
  isGivenUp: z.catch(z.optional(z.boolean()), undefined),
  /** By which a wallet that sends payments itself is asked for its answer again, also in another run of the app. */
  request: maybeId,
  /** Its payer has read that nobody knows whether it was sent. */
  isTold: z.catch(z.optional(z.boolean()), undefined),
  /** Its answer: signed and still to be sent, or the hash under which the wallet has sent it itself. */
  signedTx: maybeId,
  txHash: maybeId,
};
export type Payment = z.infer<z.ZodMiniObject<typeof paymentFields>>;

export const warn = (step: string) => (error: unknown) =>
  console.warn(`[wallet] ${step} failed:`, String(error));

export const isSigned = ({ signedTx, txHash }: Payment): boolean => !!(signedTx || txHash);

export interface Payments<P extends Payment = Payment, Answer = unknown> extends Outbox<P, Answer> {
  /** For its payer, with the symbol; empty where it isn't known. */
  amountOf(payment: P): string;
}
const kinds = new Set<Payments>();

/**
 * Payments of one kind, from before their wallet is asked until everybody knows of them. Once signed they are sent
 * again until somebody has taken or refused them: the same bytes never pay twice. Belongs into a module that its
 * room loads at the start, so that answers of wallets find them.
 */
export function createPayments<P extends Payment, Answer>({
  amountOf,
  ...rules
}: OutboxRules<P, Answer> & Pick<Payments<P>, 'amountOf'>): Payments<P, Answer> {
  const payments = { ...createOutbox<P, Answer>({ ...rules, isReady: isSigned }), amountOf };
  kinds.add(payments);
  return payments;
}

export interface Found {
  payments: Payments;
  found: Payment;
}

/** Mine that wait on this device, whatever they are for. */
export async function findPayments(isMeant: (one: Payment) => boolean): Promise<Found[]> {
  const all: Found[] = [];
  for (const payments of kinds) {
    const meant = (await payments.waiting()).filter(isMeant);
    all.push(...meant.map((found) => ({ payments, found })));
  }
  return all;
}

/** Changes one that has no answer yet; one that has stays as it is. */
export const changeUnsigned = <P extends Payment>(
  payments: Payments<P>,
  state: string | undefined,
  next: (one: P) => P | undefined,
  owner?: string,
): Promise<void> =>
  payments.change((one) => (one.state === state && !isSigned(one) ? next(one) : one), owner);

/** Those that `pay` is busy with, by state: it has their answers itself. */
export const beingPaid = new Set<string | undefined>();

/** Its wallet may have sent it without anybody here knowing, and its payer hasn't read so. */
export const isUnsure = (one: Payment): boolean => {
  if (isSigned(one) || one.isTold) return false;
  // Also after its page was left: the wallet may go on.
  return !!one.isAsked || !(one.isGivenUp || beingPaid.has(one.state));
};

const NOTED_FOR_MS = 86_400_000;

/** Whoever signs out or pays again has decided: what no wallet has answered yet isn't sent by the app any more. */
export async function giveUpUnsigned(owner: string): Promise<void> {
  const giveUp = (one: Payment) => (isSigned(one) ? one : { ...one, isGivenUp: true });
  for (const payments of kinds) {
    await payments.change(giveUp, owner).catch(warn('giving payments up'));
  }
}

/** Wallets that send payments themselves may say so late, but not for ever. */
export async function forgetOldNotes(): Promise<void> {
  const isOld = (one: Payment) =>
    !isSigned(one) && !isUnsure(one) && Date.now() - one.createdAt > NOTED_FOR_MS;
  for (const payments of kinds) await payments.change((one) => (isOld(one) ? undefined : one));
}

withAccount(
  (me) => me,
  (me) => void giveUpUnsigned(me),
);
