import * as z from 'zod/mini';
import { filledText, listOf } from '@/foundation/schemas/schemas';
import { perAccount } from '@/foundation/session/perAccount';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';

const MOST_KEPT = 500;

/**
 * How a card goes with its payment: by its own id, by the hash in it alone, as other apps and services write them, or
 * because it fits a payment that no card names. The first of these counts most.
 */
const BY = ['id', 'hash', 'fit'] as const;

const claim = z.object({
  txHash: filledText,
  cardID: filledText,
  by: z.enum(BY),
  /** Of the card, in seconds. */
  time: z.number(),
});
type PaymentClaim = z.infer<typeof claim>;

const recordOf = accountRecord(
  'vorna_transfer_claims',
  recordBy(z.object({ claims: listOf(claim) })),
);

const precedes = (one: PaymentClaim, other: PaymentClaim) =>
  one.by === other.by ? one.time < other.time : BY.indexOf(one.by) < BY.indexOf(other.by);

/** One payment proves one card only, also after a restart, when the first one may not be loaded. */
function openPaymentClaims(me: string) {
  const claims = new Map<string, PaymentClaim>();
  const loading = recordOf(me)
    .read()
    .then((stored) => stored?.claims.forEach((one) => claims.set(one.txHash, one)));
  const holderOf = (txHash: string) => claims.get(txHash.toLowerCase())?.cardID;

  return {
    loading,
    isFree: (txHash: string, cardID: string) => [undefined, cardID].includes(holderOf(txHash)),
    /** "taken": it belonged to another card before, which has to be read again. */
    claim(wanted: PaymentClaim): 'granted' | 'taken' | 'refused' {
      const next = { ...wanted, txHash: wanted.txHash.toLowerCase() };
      const former = claims.get(next.txHash);
      if (former?.cardID === next.cardID) return 'granted';
      if (former && !precedes(next, former)) return 'refused';
      claims.set(next.txHash, next);
      recordOf(me)
        .write({ claims: [...claims.values()].slice(-MOST_KEPT) })
        .catch((error: unknown) => console.warn('[wallet] card of a payment not kept', error));
      return former ? 'taken' : 'granted';
    },
  };
}
export const paymentClaims = perAccount(openPaymentClaims);
