import * as z from 'zod/mini';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { count, id, listOf, maybeId, text } from '@/foundation/schemas/schemas';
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
  /** The same for payments that their payer can't tell apart. */
  purpose: maybeId,
  /** "missing": it has gone out, but the chain hasn't heard of it in time. */
  is: z.enum(['asked', 'sent', 'missing']),
  /** What its payer was told last; "found": that it has gone out, after they had read that it is missing. */
  told: z.catch(z.optional(z.enum(['unsure', 'sent', 'missing', 'found'])), undefined),
  /** When it was last known to be so. */
  knownAt: count,
});
/** What has become of a payment, and what its payer knows of that. */
export type SentPayment = z.infer<typeof row>;
type Names = Pick<SentPayment, 'state' | 'from' | 'amount'>;

/**
 * Whether its payer must read how a payment stands before they pay again. Whoever was told nothing counts on what their
 * wallet was asked for. Until a payment goes out, `isUnsure` says so. Nodes behind one address may know a payment at one
 * moment and not at the next: "found" ends that.
 */
export const isNews = ({ is, told = 'sent' }: Pick<SentPayment, 'is' | 'told'>): boolean =>
  is !== 'asked' && is !== told && told !== 'found';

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

/**
 * How long a payment may still arrive, and whoever has read that it is missing takes it for lost. Others don't for long
 * once it has gone out.
 */
const OPEN_FOR_MS = 7 * 86_400_000;
const matters = ({ is, told, knownAt }: SentPayment) =>
  Date.now() - knownAt <= (is === 'sent' && told !== 'missing' ? LATE_PAYMENT_MS : OPEN_FOR_MS);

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

export const noteSent = ({ state, ...names }: Names & Pick<SentPayment, 'purpose'>): void =>
  note(state, () => ({ ...names, is: 'sent', knownAt: Date.now() }));

export const noteMissing = ({ state, from, amount }: Names): void =>
  note(state, () => ({ from, amount, is: 'missing', knownAt: Date.now() }));

/** It was cancelled in its wallet, or has failed on the chain. */
export const forgetSent = (unmade: string): void =>
  change((rows) => rows.filter(({ state }) => state !== unmade));

/** For whoever reads now that a payment has gone out. */
const toldSent = ({ told }: SentPayment) =>
  told === 'missing' || told === 'found' ? 'found' : 'sent';

export function noteTold(
  payments: readonly Pick<SentPayment, 'state'>[],
  told: 'sent' | 'missing',
): void {
  for (const { state } of payments)
    note(state, (known) => ({ told: told === 'sent' ? toldSent(known) : told }));
}

/** For whoever has looked at all payments of a wallet. */
export const noteAllSeen = (wallet: string): void =>
  change((rows) =>
    rows.map((one) =>
      one.is === 'sent' && isSameAddress(one.from, wallet) ? { ...one, told: toldSent(one) } : one,
    ),
  );

/** What has gone out lately, or is missing. */
export async function sentPayments(): Promise<SentPayment[]> {
  const mine = account();
  if (!mine) return [];
  return inTurn(() =>
    mine.record.load().then(
      (stored) => withUnstored(stored?.payments, mine),
      () => mine.rows.filter(matters),
    ),
  );
}

/**
 * Payments that have gone out, and whose payer may take them for lost. Whoever pays for the same purpose again may do so
 * also where they were told nothing, as when the app was closed while its wallet was open.
 */
export const unseenPayments = async (purpose = ''): Promise<SentPayment[]> =>
  (await sentPayments()).filter(
    (one) => one.is === 'sent' && (isNews(one) || (!one.told && one.purpose === purpose)),
  );
