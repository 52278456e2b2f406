import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import type { TokenRef } from '@/foundation/api/wallet/tokens';
import { queryClient } from '@/foundation/query/queryClient';
import { mergeRpcUrlCandidates, resolveChainRpcUrls } from './chainRpcUrls';
import { withRpcFailover } from './rpcFailover';

/** `decimals()` */
const DECIMALS = '0x313ce567';

/**
 * How a token is divided, as its contract says; undefined where it says nothing of the kind. `ownNode` serves networks
 * that only the user knows.
 */
export async function readTokenDecimals(
  { chainId, tokenAddress: to }: TokenRef,
  ownNode: string,
): Promise<string | undefined> {
  const chains = await queryClient.ensureQueryData(walletChainsQuery(true)).catch(() => []);
  const isKnown = chains.some((chain) => chain.chainId === chainId);
  const urls = mergeRpcUrlCandidates([
    ...(isKnown ? resolveChainRpcUrls(chainId, chains) : []),
    ownNode,
  ]);
  const call = [{ to, data: DECIMALS }, 'latest'];
  const said = await withRpcFailover(urls, (ask) => ask('eth_call', call));
  const [, digits] = /^0x0*([0-9a-f]{1,2})$/i.exec(String(said)) ?? [];
  return digits && String(Number.parseInt(digits, 16));
}
