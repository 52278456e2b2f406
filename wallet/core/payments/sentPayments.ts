import { asRecord } from '@/foundation/api/records';
import { createAccountStore } from '@/foundation/session/perAccount';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { LATE_PAYMENT_MS } from '@/wallet/core/handoff/handoff';

/** A payment that has gone out, as its payer knows it. */
export interface SentPayment {
  state: string;
  /** The wallet that has paid. */
  from: string;
  amount: string;
  sentAt: number;
}

const sent = createAccountStore<readonly SentPayment[]>([]);
/** The states of payments that were called unsure, and of those whose payer knows that they went out. */
const doubted = createAccountStore<readonly string[]>([]);
const seen = createAccountStore<readonly string[]>([]);

export const noteSent = (one: Omit<SentPayment, 'sentAt'>): void =>
  sent.set((before) => {
    const isKnown = before.some(({ state }) => state === one.state);
    return isKnown ? before : [...before, { ...one, sentAt: Date.now() }];
  });

/**
 * A payment that was cancelled in its wallet, has failed on the chain or is missing there is not called sent any more.
 * Should a missing one show up after all, its payer is told so.
 */
export function forgetSent(payment: unknown): void {
  const { state: unmade } = asRecord(payment);
  sent.set((before) => before.filter(({ state }) => state !== unmade));
}

export const noteDoubted = (states: readonly string[]): void =>
  doubted.set((before) => [...before, ...states]);

export const noteSeen = (states: readonly string[]): void =>
  seen.set((before) => [...before, ...states]);

/** For whoever has looked at all payments of a wallet. */
export const noteAllSeen = (wallet: string): void =>
  noteSeen(sent.get().flatMap(({ state, from }) => (isSameAddress(from, wallet) ? state : [])));

/** Payments that have gone out lately after they were called unsure, and whose payer may take them for lost. */
export const unseenPayments = (): SentPayment[] =>
  sent.get().filter(({ state, sentAt }) => {
    const isFresh = Date.now() - sentAt <= LATE_PAYMENT_MS;
    return isFresh && doubted.get().includes(state) && !seen.get().includes(state);
  });
