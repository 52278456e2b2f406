import type { WalletChain } from '@/foundation/api/wallet/chains';
import type { TokenBalance } from '@/foundation/api/wallet/tokens';
import { matchesSearch } from '@/wallet/screens/tokens/matchesSearch';

export type NetworkTab = 'all' | 'available' | 'testnet';

/** The total value on each network, in dollars, to show where the user owns something. */
export function worthByNetwork(tokens: readonly TokenBalance[]): ReadonlyMap<string, number> {
  const worth = new Map<string, number>();
  for (const { chainId, valueUsd } of tokens) {
    const value = Number(valueUsd ?? 0);
    if (Number.isFinite(value)) worth.set(chainId, (worth.get(chainId) ?? 0) + value);
  }
  return worth;
}

interface Wanted {
  tab: NetworkTab;
  search: string;
  worth: ReadonlyMap<string, number>;
}

export const networksFor = (chains: readonly WalletChain[], { tab, search, worth }: Wanted) =>
  chains.filter(({ chainId, chainName, nativeSymbol, isTestnet }) => {
    if (tab === 'available' && !((worth.get(chainId) ?? 0) > 0)) return false;
    if (tab === 'testnet' && !isTestnet) return false;
    return matchesSearch(search, [chainName, nativeSymbol, chainId]);
  });
