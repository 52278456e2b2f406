import * as z from 'zod/mini';
import { AppError } from '@/foundation/errors/appError';
import { createOutbox, type Outbox, type OutboxRules } from '@/foundation/outbox/outbox';
import { count, id, maybeId } from '@/foundation/schemas/schemas';
import { withAccount } from '@/foundation/session/perAccount';
import { isSameAddress } from '../activeWallet';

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
  /** Its page was left: what is only signed isn't sent any more, but what the wallet has sent is paid. */
  isGivenUp: z.catch(z.optional(z.boolean()), undefined),
  /** Its answer: signed and still to be sent, or the hash under which the wallet has sent it itself. */
  signedTx: maybeId,
  txHash: maybeId,
};
export type Payment = z.infer<z.ZodMiniObject<typeof paymentFields>>;

export const warn = (step: string) => (error: unknown) =>
  console.warn(`[wallet] ${step} failed:`, String(error));

export const isSigned = ({ signedTx, txHash }: Payment): boolean => !!(signedTx || txHash);

export type Payments<P extends Payment = Payment, Answer = unknown> = Outbox<P, Answer>;
const kinds = new Set<Payments>();

/**
 * Payments of one kind, from before their wallet is asked until everybody knows of them. Once signed they are sent
 * again until somebody has taken or refused them: the same bytes never pay twice. Belongs into a module that its
 * room loads at the start, so that answers of wallets find them.
 */
export function createPayments<P extends Payment, Answer>(
  rules: OutboxRules<P, Answer>,
): Payments<P, Answer> {
  const payments = createOutbox<P, Answer>({ ...rules, isReady: isSigned });
  kinds.add(payments);
  return payments;
}

/** Where my payment with this state waits. */
export async function findPayment(state: string) {
  for (const payments of kinds) {
    const found = (await payments.waiting()).find((one) => one.state === state);
    if (found) return { payments, found };
  }
  return undefined;
}

/** Changes one that has no answer yet; one that has stays as it is. */
export const changeUnsigned = <P extends Payment>(
  payments: Payments<P>,
  state: string | undefined,
  next: (one: P) => P | undefined,
  owner?: string,
): Promise<void> =>
  payments.change((one) => (one.state === state && !isSigned(one) ? next(one) : one), owner);

/** The next payment from that wallet would take the same place on the chain, and one of the two would be lost. */
export async function finishEarlierPayments(next: { from: string; chainId: string }) {
  const isInTheWay = ({ from, chainId = next.chainId, signedTx, txHash }: Payment) =>
    !!signedTx && !txHash && chainId === next.chainId && isSameAddress(from, next.from);
  for (const payments of kinds) {
    if (!(await payments.waiting()).some(isInTheWay)) continue;
    await payments.send();
    if ((await payments.waiting()).some(isInTheWay)) {
      throw new AppError('unfinished', 'assets.transferUnfinished');
    }
  }
}

const NOTED_FOR_MS = 86_400_000;

/** Whoever signs out has decided: what no wallet has answered yet may not come true by the app any more. */
const giveUpUnsigned = (owner: string) =>
  [...kinds].map((payments) =>
    payments
      .change((one) => (isSigned(one) ? one : { ...one, isGivenUp: true }), owner)
      .catch(warn('giving payments up')),
  );

/** Wallets that send payments themselves may say so late, but not for ever. */
export async function forgetOldNotes(): Promise<void> {
  const isOld = (one: Payment) => !isSigned(one) && Date.now() - one.createdAt > NOTED_FOR_MS;
  for (const payments of kinds) await payments.change((one) => (isOld(one) ? undefined : one));
}

withAccount((me) => me, giveUpUnsigned);
