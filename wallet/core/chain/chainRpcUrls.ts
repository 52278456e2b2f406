import type { WalletChain } from '@/foundation/api/wallet/chains';
import { WalletError } from '@/wallet/core/walletError';

const DOMAIN = process.env.EXPO_PUBLIC_CHAIN_NODE_DOMAIN || 'publicnode.com';

/** A public node for each of the large chains, which answers also while our own server doesn't. */
const PUBLIC_NODES: Record<string, string> = {
  1: 'ethereum-rpc',
  56: 'bsc-rpc',
  137: 'polygon-bor-rpc',
  8453: 'base-rpc',
  42161: 'arbitrum-one-rpc',
  10: 'optimism-rpc',
  97: 'bsc-testnet-rpc',
};

export const mergeRpcUrlCandidates = (urls: readonly string[]): string[] => [
  ...new Set(urls.map((url) => url.trim()).filter(Boolean)),
];

/** Where a chain can be reached, the likeliest first. */
export function resolveChainRpcUrls(chainId: string, chains: readonly WalletChain[]): string[] {
  const name = PUBLIC_NODES[chainId];
  const chain = chains.find((one) => one.chainId === chainId);
  const urls = mergeRpcUrlCandidates([
    ...(name ? [`https://${name}.${DOMAIN}`] : []),
    ...(chain?.rpcUrls ?? []),
  ]);
  if (!urls.length) throw new WalletError('noNodeForChain', { chainId });
  return urls;
}
