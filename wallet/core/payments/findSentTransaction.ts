import { asRecord, asText } from '@/foundation/api/records';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { walletTransactionsQuery } from '@/foundation/api/wallet/transactions';
import { queryClient } from '@/foundation/query/queryClient';
import { isSameAddress } from '../activeWallet';
import { withRpcFailover } from '../transfer/rpcFailover';
import { resolveChainRpcUrls } from '../transfer/chainRpcUrls';
import { loadEvm } from './sentNonces';

interface Asked {
  from: string;
  chainId?: string;
  rawTx?: string;
}

/**
 * Finds the hash under which a wallet has sent a payment, as when its page was gone or the wallet has sent it anew;
 * undefined while the wallet's history has none. `others` are the hashes of other payments.
 */
export async function findSentTransaction(
  { from, chainId, rawTx = '' }: Asked,
  others: readonly string[],
): Promise<string | undefined> {
  const { isHex, readTransaction } = await loadEvm();
  if (!chainId || !rawTx || !isHex(rawTx)) return undefined;
  const asked = readTransaction(rawTx);
  const past = walletTransactionsQuery({ from, chainId });
  const { pages } = await queryClient.fetchInfiniteQuery({ ...past, staleTime: 0 });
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
    const { to, value, input, nonce } = sent;
    const isIt =
      isSameAddress(asText(to), asked.to) &&
      BigInt(asText(value) || 0) === asked.value &&
      asText(input)?.toLowerCase() === asked.data.toLowerCase() &&
      // Equal payments that were made before have a lower nonce.
      BigInt(asText(nonce) || 0) >= asked.nonce;
    if (isIt) return hash;
  }
  return undefined;
}
