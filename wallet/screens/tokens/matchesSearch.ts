import type { TokenBalanceRow } from '@/foundation/api/wallet/tokens';

/** Whether one of the texts contains the search words, in any letter case. */
export function matchesSearch(query: string, texts: readonly (string | null | undefined)[]) {
  const wanted = query.trim().toLowerCase();
  return wanted === '' || texts.filter(Boolean).join(' ').toLowerCase().includes(wanted);
}

export const matchesToken = (
  query: string,
  { symbol, name, chainLabel, tokenAddress }: TokenBalanceRow,
) => matchesSearch(query, [symbol, name, chainLabel, tokenAddress]);
