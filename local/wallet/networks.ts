import { contracts } from '@/local/chain/contracts';
import type { CHAIN_IDS } from '@/local/chain/localChains';

interface Network {
  chainName: string;
  nativeSymbol: string;
  logo: string;
}

/** How the two chains of this machine present themselves. */
export const NETWORKS: Record<(typeof CHAIN_IDS)[number], Network> = {
  31337: { chainName: 'Harbor', nativeSymbol: 'HBR', logo: 'harbor' },
  31338: { chainName: 'Meadow', nativeSymbol: 'MDW', logo: 'meadow' },
};

/** As wallets show them: symbol and decimals. */
export const TOKENS: Record<string, [string, number]> = {
  [contracts.dollar.toLowerCase()]: ['TUSD', 6],
  [contracts.vorna.toLowerCase()]: ['VTC', 18],
  [contracts.frozen.toLowerCase()]: ['FRZ', 18],
};

/** In dollars. Nobody trades them, so their worth never changes; others have none. */
export const PRICES: Record<string, number> = {
  HBR: 412.5,
  MDW: 1.8,
  TUSD: 1,
  VTC: 0.35,
};

/** By contract, never by symbol: anybody can issue a token of the same name. */
export const LOGOS: Record<string, string> = {
  [contracts.dollar.toLowerCase()]: 'dollar',
  [contracts.vorna.toLowerCase()]: 'vorna',
};
