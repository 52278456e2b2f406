import * as z from 'zod/mini';
import { asRecord } from '@/foundation/api/records';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { count, id, listOf, text } from '@/foundation/schemas/schemas';
import { perAccount } from '@/foundation/session/perAccount';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { LATE_PAYMENT_MS } from '@/wallet/core/handoff/handoff';

const row = z.object({
  /** The id of the payment. */
  state: id,
  /** The wallet that has paid, and what, as the payer reads it; empty until it has. */
  from: text,
  amount: text,
  is: z.enum(['asked', 'sent']),
  /** What its payer was told last. */
  told: z.catch(z.optional(z.enum(['unsure', 'sent'])), undefined),
  /** When it was last known to be so. */
  knownAt: count,
});
/** What has become of a payment, and what its payer knows of that. */
export type SentPayment = z.infer<typeof row>;

const recordOf = accountRecord(
  'vorna_sent_payments',
  recordBy<{ payments: SentPayment[] }>(z.object({ payments: listOf(row) })),
);
/** What this run of the app has read and noted counts also while the device is full or can't be read. */
const account = perAccount((me) => ({
  record: recordOf(me),
  rows: [] as SentPayment[],
  isStored: true,
}));
const inTurn = serialQueue();

/** How long a wallet may send a payment. Once that has gone out, nobody takes it for lost for long. */
const OPEN_FOR_MS = 86_400_000;
const matters = ({ is, knownAt }: SentPayment) =>
  Date.now() - knownAt <= (is === 'sent' ? LATE_PAYMENT_MS : OPEN_FOR_MS);

function withUnstored(
  stored: readonly SentPayment[] = [],
  { rows, isStored }: { rows: readonly SentPayment[]; isStored: boolean },
): SentPayment[] {
  const own = isStored ? [] : rows;
  const isOlder = (one: SentPayment) => own.some(({ state }) => state === one.state);
  return [...stored.filter((one) => !isOlder(one)), ...own].filter(matters);
}

/** Never fails: no payment waits for a device that is full. */
function change(next: (rows: readonly SentPayment[]) => SentPayment[]): void {
  const mine = account();
  if (!mine) return;
  void inTurn(async () => {
    let rows: SentPayment[] | undefined;
    try {
      await mine.record.update((stored) => {
        rows = next(withUnstored(stored?.payments, mine));
        return rows.length > 0 ? { payments: rows } : undefined;
      });
      mine.isStored = true;
    } catch (error) {
      mine.isStored = false;
      console.warn('[wallet] not stored what a payer knows:', String(error));
    }
    mine.rows = rows ?? next(mine.rows);
  });
}

const note = (state: string, next: (known: SentPayment) => Partial<SentPayment>): void =>
  change((rows) => {
    const begun = { from: '', amount: '', is: 'asked', knownAt: Date.now() } as const;
    const known = rows.find((one) => one.state === state) ?? { ...begun, state };
    return [...rows.filter((one) => one !== known), { ...known, ...next(known) }];
  });

/** Whoever is told that a payment is unsure, or is about to be, may take it for lost from then on. */
export function noteDoubted(states: readonly string[]): void {
  for (const state of states) note(state, ({ told = 'unsure' }) => ({ told }));
}

export const noteSent = ({
  state,
  from,
  amount,
}: Pick<SentPayment, 'state' | 'from' | 'amount'>): void =>
  note(state, () => ({ from, amount, is: 'sent', knownAt: Date.now() }));

/**
 * A payment that was cancelled in its wallet, has failed on the chain or is missing there is not called sent any more.
 * Should a missing one show up after all, its payer is told so.
 */
export function forgetSent(payment: unknown): void {
  const { state: unmade } = asRecord(payment);
  change((rows) => rows.map((one) => (one.state === unmade ? { ...one, is: 'asked' } : one)));
}

export function noteSeen(states: readonly string[]): void {
  for (const state of states) note(state, () => ({ told: 'sent' }));
}

/** For whoever has looked at all payments of a wallet. */
export const noteAllSeen = (wallet: string): void =>
  change((rows) =>
    rows.map((one) =>
      one.is === 'sent' && isSameAddress(one.from, wallet) ? { ...one, told: 'sent' } : one,
    ),
  );

/** Payments that have gone out lately after they were called unsure, and whose payer may take them for lost. */
export async function unseenPayments(): Promise<SentPayment[]> {
  const mine = account();
  if (!mine) return [];
  const rows = await inTurn(() =>
    mine.record.load().then(
      (stored) => withUnstored(stored?.payments, mine),
      () => mine.rows.filter(matters),
    ),
  );
  return rows.filter(({ is, told }) => is === 'sent' && told === 'unsure');
}
