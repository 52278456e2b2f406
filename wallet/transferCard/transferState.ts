import { normalizeTokenAddressForApi } from '@/foundation/api/wallet/tokens';
import { isSameAddress } from '@/wallet/core/activeWallet';
import type { ChainVerdict } from '@/wallet/core/transfer/chainVerdict';
import { toUnits } from '@/wallet/core/transfer/units';
import type { TransferClaim } from './tokenTransferPayload';

/**
 * "unheard": no node knows it yet. "missing": it should have reached the chain by now, and still may. "forgotten": too
 * old for the nodes to tell. "unproved": what the chain knows is not what the card says, or another card has said it
 * before.
 */
export type TransferState =
  'waiting' | 'unheard' | 'missing' | 'forgotten' | 'confirmed' | 'failed' | 'unproved';

export interface TransferFacts {
  verdict: ChainVerdict | 'waiting' | 'unheard' | 'missing' | 'forgotten';
  /** What is known of the token, whatever the card calls it. */
  token: { symbol: string; decimals: number | null };
  /** The wallets of who wrote the card, and of whom it was written to; null once the account is gone. */
  payer: readonly string[] | null;
  receiver: readonly string[] | null;
}

/** More than any token has. */
const FINEST = 36;
const AMOUNT = /^\d{1,60}(\.\d{0,36})?$/;

/** Of an account that is gone nobody can tell any more; the other one's still has to fit. */
const isOneOf = (wallets: readonly string[] | null, address: string) =>
  wallets === null || wallets.some((one) => isSameAddress(one, address));

/** What a card may say of itself. Anybody can write one, with any true hash that the chain shows to all. */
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
