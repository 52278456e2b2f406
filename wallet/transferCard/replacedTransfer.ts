import type { QueryClient } from '@tanstack/react-query';
import { walletTransactionsQuery } from '@/foundation/api/wallet/transactions';
import { NATIVE_TOKEN } from '@/foundation/api/wallet/tokens';
import { myId } from '@/foundation/session/perAccount';
import type { IMMessage } from '@/platform/im/models/messages';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { walletsOfQuery } from '@/wallet/core/walletsOf';
import type { TokenTransferPayload } from './tokenTransferPayload';

/** Of the networks and of the chat service. */
const CLOCKS_DIFFER_MS = 60_000;
const FRESH_MS = 5000;

/** By hash, the card that a payment belongs to: one payment proves one card only. */
const cards = new Map<string, string>();

/** Assigns a payment to a card. True when it belonged to another card before, which has to be read again. */
export function countFor(cardID: string, txHash: string): boolean {
  const hash = txHash.toLowerCase();
  const former = cards.get(hash);
  cards.set(hash, cardID);
  return former !== undefined && former !== cardID;
}

/**
 * Finds the payment of a card whose hash never reached the chain, as after a wallet has "sped up" the transfer and sent
 * it under another hash. It is searched in the reader's own wallet history: the same amount between the same two
 * people, later than the card, and without a card of its own.
 */
export async function findReplacement(
  client: QueryClient,
  { chainId, tokenAddress = NATIVE_TOKEN, amount }: TokenTransferPayload,
  { ID, from, to, time }: Pick<IMMessage, 'ID' | 'from' | 'to' | 'time'>,
): Promise<string | undefined> {
  const [payer, receiver] = await Promise.all(
    [from, to].map((person) => client.fetchQuery(walletsOfQuery(person))),
  );
  for (const wallet of (from === myId() ? payer : receiver) ?? []) {
    const past = walletTransactionsQuery({ from: wallet, chainId, tokenAddress });
    const { pages } = await client.fetchInfiniteQuery({ ...past, staleTime: FRESH_MS });
    const found = pages
      .flatMap(({ items }) => items)
      .find(
        (one) =>
          one.status !== 'pending' &&
          Number(one.amount) === Number(amount) &&
          Date.parse(one.txTime) >= time * 1000 - CLOCKS_DIFFER_MS &&
          payer?.some((address) => isSameAddress(address, one.fromAddress)) &&
          receiver?.some((address) => isSameAddress(address, one.toAddress)) &&
          [undefined, ID].includes(cards.get(one.txHash.toLowerCase())),
      );
    if (found) return found.txHash;
  }
  return undefined;
}
