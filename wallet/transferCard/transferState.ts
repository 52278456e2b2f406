import { normalizeTokenAddressForApi } from '@/foundation/api/wallet/tokens';
import { isSameAddress } from '@/wallet/core/activeWallet';
import type { ChainVerdict } from '@/wallet/core/chain/chainVerdict';
import { toUnits } from '@/wallet/core/transfer/units';
import type { TransferClaim } from './tokenTransferPayload';

/**
 * "unheard": no node knows it yet. "missing": it should have reached the chain by now, and still may. "unpaid": nothing
 * sends it by itself any more. "forgotten": too old for the nodes. "unproved": the payment on the chain doesn't match the card, or belongs to another card.
 */
export type TransferState =
  'waiting' | 'unheard' | 'missing' | 'unpaid' | 'forgotten' | 'confirmed' | 'failed' | 'unproved';

export interface TransferFacts {
  verdict: ChainVerdict | 'waiting' | 'unheard' | 'missing' | 'forgotten';
  /** The token's real data, whatever the card says. */
  token: { symbol: string; decimals: number | null };
  /** The wallets of the card's sender and receiver; null for a deleted account. */
  payer: readonly string[] | null;
  receiver: readonly string[] | null;
}

/** More than any token has. */
const FINEST = 36;
const AMOUNT = /^\d{1,60}(\.\d{0,36})?$/;

/** The wallets of a deleted account are unknown, so any address fits; the other person's must still match. */
const isOneOf = (wallets: readonly string[] | null, address: string) =>
  wallets === null || wallets.some((one) => isSameAddress(one, address));

/** The state that a card may show. Anybody can write a card, with the hash of any payment on the chain. */
export function transferState(claim: TransferClaim, facts: TransferFacts): TransferState {
  const { verdict, token, payer, receiver } = facts;
  const { decimals, symbol } = token;
  const isNamedRight = symbol.toLowerCase() === claim.symbol.trim().toLowerCase();
  if (decimals === null || !isNamedRight || !AMOUNT.test(claim.amount)) return 'unproved';
  if (typeof verdict === 'string') return verdict;
  if (!verdict.hasSucceeded) return 'failed';
  const claimed = toUnits(claim.amount, FINEST);
  const isPaid = verdict.moved.some(
    (one) =>
      one.token === normalizeTokenAddressForApi(claim.tokenAddress) &&
      isOneOf(payer, one.from) &&
      isOneOf(receiver, one.to) &&
      one.units * 10n ** BigInt(FINEST - decimals) === claimed,
  );
  return isPaid ? 'confirmed' : 'unproved';
}
