import { asRecord, asText } from '@/foundation/api/records';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { walletTransactionsQuery } from '@/foundation/api/wallet/transactions';
import { queryClient } from '@/foundation/query/queryClient';
import { isSameAddress } from '../activeWallet';
import { withRpcFailover } from '../transfer/rpcFailover';
import { resolveChainRpcUrls } from '../transfer/chainRpcUrls';
import type { Payment } from './payments';

/** The clocks of phones and networks differ. */
const CLOCKS_DIFFER_MS = 600_000;

/**
 * The hash under which a wallet has sent this payment without saying so to anybody here, as when the page that had
 * asked was gone; undefined while its history has none. `taken` are those of other payments.
 */
export async function findSentTransaction(
  payment: Payment,
  taken: readonly string[],
): Promise<string | undefined> {
  const { from, chainId, rawTx = '', createdAt, standing } = payment;
  const { isHex, readTransaction } = await import('@/platform/wallets/evm');
  if (standing.step !== 'asked' || !chainId || !rawTx || !isHex(rawTx)) return undefined;
  const asked = readTransaction(rawTx);
  const past = walletTransactionsQuery({ from, chainId });
  const { pages } = await queryClient.fetchInfiniteQuery({ ...past, staleTime: 0 });
  const hashes = pages
    .flatMap(({ items }) => items)
    .filter(
      ({ fromAddress, txTime, txHash }) =>
        isSameAddress(fromAddress, from) &&
        !(Date.parse(txTime) < createdAt - CLOCKS_DIFFER_MS) &&
        !standing.others.includes(txHash) &&
        !taken.includes(txHash),
    )
    .map(({ txHash }) => txHash);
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
      // Equal ones that were paid before have a lower number.
      BigInt(asText(nonce) || 0) >= asked.nonce;
    if (isIt) return hash;
  }
  return undefined;
}
