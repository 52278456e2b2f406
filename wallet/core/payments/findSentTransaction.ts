import { queryOptions } from '@tanstack/react-query';
import { asRecord, asText, type UnknownRecord } from '@/foundation/api/records';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { walletTransactionsQuery } from '@/foundation/api/wallet/transactions';
import { walletKey } from '@/foundation/api/wallet/walletCalls';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { fetchFresh, queryClient } from '@/foundation/query/queryClient';
import type { EvmTransaction } from '@/platform/wallets/evm';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { withRpcFailover } from '@/wallet/core/chain/rpcFailover';
import { resolveChainRpcUrls } from '@/wallet/core/chain/chainRpcUrls';
import { loadEvm } from '@/wallet/core/chain/loadEvm';

interface Asked {
  from: string;
  chainId?: string;
  /** The transaction that the wallet was asked for. */
  rawTx?: string;
  /** The nonce that the wallet has given it, where a node has told it. */
  nonce?: number | null;
}

/**
 * Whether a transaction on the chain, as nodes describe it, pays the same as `asked`. Some wallets put a mark of their
 * own behind the data, which tokens ignore.
 */
export const paysTheSame = (asked: EvmTransaction, { to, value, input }: UnknownRecord): boolean =>
  isSameAddress(asText(to), asked.to) &&
  BigInt(asText(value) || 0) === asked.value &&
  (asText(input) ?? '').toLowerCase().startsWith(asked.data.toLowerCase());

/** Whoever pays again waits for this. What comes later, as on a slow line, counts at the next look. */
const PATIENCE_MS = 5000;

const paymentsOfWallet = (from: string, chainId: string) =>
  queryOptions({
    queryKey: [...walletKey, 'payments', from, chainId],
    queryFn: () => {
      const past = walletTransactionsQuery({ from, chainId });
      return queryClient.fetchInfiniteQuery({ ...past, staleTime: 0 });
    },
  });

/** What a wallet has paid, as last known where its history doesn't come in time; undefined where it never came. */
export async function readPayments({ from, chainId }: Pick<Asked, 'from' | 'chainId'>) {
  if (!chainId) return undefined;
  const query = paymentsOfWallet(from, chainId);
  return withTimeout(fetchFresh(query), PATIENCE_MS).catch((error: unknown) => {
    console.warn('[wallet] no history:', String(error));
    return queryClient.getQueryData(query.queryKey);
  });
}

/**
 * Finds the hash under which a wallet has sent a payment, as when its page was gone or the wallet has sent it anew;
 * undefined while the wallet's history has none. `others` are the hashes of other payments.
 */
export async function findSentTransaction(
  { from, chainId, rawTx = '', nonce = null }: Asked,
  others: readonly string[],
  reading = readPayments({ from, chainId }),
): Promise<string | undefined> {
  const { isHex, readTransaction } = await loadEvm();
  if (!chainId || !rawTx || !isHex(rawTx)) return undefined;
  const asked = readTransaction(rawTx);
  const { pages = [] } = (await reading) ?? {};
  // For a token transfer the receiver stands in the call data.
  const receivers = [asked.to, `0x${asked.data.slice(34, 74)}`];
  const hashes = pages
    .flatMap(({ items }) => items)
    .filter(
      ({ fromAddress, toAddress, txHash }) =>
        isSameAddress(fromAddress, from) &&
        (!toAddress || receivers.some((one) => isSameAddress(one, toAddress))) &&
        !others.includes(txHash),
    )
    .map(({ txHash }) => txHash)
    // The oldest first: equal payments that were made later have a higher nonce.
    .reverse();
  const urls = resolveChainRpcUrls(
    chainId,
    await queryClient.ensureQueryData(walletChainsQuery(true)),
  );
  for (const hash of new Set(hashes)) {
    const sent = await withRpcFailover(urls, async (ask) =>
      asRecord(await ask('eth_getTransactionByHash', [hash])),
    );
    const place = BigInt(asText(sent.nonce) || 0);
    // Equal payments that were made before have a lower nonce.
    const isItsPlace = nonce === null ? place >= asked.nonce : place === BigInt(nonce);
    if (isItsPlace && paysTheSame(asked, sent)) return hash;
  }
  return undefined;
}
