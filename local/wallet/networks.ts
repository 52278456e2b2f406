import { contracts } from '@/local/chain/contracts';
import type { CHAIN_IDS } from '@/local/chain/localChains';

interface Network {
  chainName: string;
  nativeSymbol: string;
  logo: string;
}

/** The names, coins and logos of the two chains of this machine. */
export const NETWORKS: Record<(typeof CHAIN_IDS)[number], Network> = {
  31337: { chainName: 'Harbor', nativeSymbol: 'HBR', logo: 'harbor' },
  31338: { chainName: 'Meadow', nativeSymbol: 'MDW', logo: 'meadow' },
};

/** Symbol and decimals of our tokens, by contract. */
export const TOKENS: Record<string, [string, number]> = {
  [contracts.dollar.toLowerCase()]: ['TUSD', 6],
  [contracts.vorna.toLowerCase()]: ['VTC', 18],
  [contracts.frozen.toLowerCase()]: ['FRZ', 18],
};

/** Dollar prices by symbol. They never change, since nobody trades these tokens; others have no price. */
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
