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

/** By hash, the card that a payment counts for: one payment proves one card. */
const cards = new Map<string, string>();

/** True when the payment has counted for another card, which then can't say so any more. */
export function countFor(cardID: string, txHash: string): boolean {
  const hash = txHash.toLowerCase();
  const former = cards.get(hash);
  cards.set(hash, cardID);
  return former !== undefined && former !== cardID;
}

/**
 * A wallet that "speeds up" a transfer sends it under another hash than its card says. Whoever reads the card finds it in
 * their own wallet's history: the same money between the same two, later, and of no other card.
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
