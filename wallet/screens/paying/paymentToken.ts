import type { ChatPaymentToken, TokenBalanceRow } from '@/foundation/api/wallet/tokens';

/** What a payment needs to know of a token that was chosen from a list. */
export function paymentTokenOf(row: TokenBalanceRow, fromAddress: string): ChatPaymentToken {
  const { chainId, tokenAddress, decimals, chainLabel, balance } = row;
  const symbol = row.symbol.trim() || 'TOKEN';
  return { chainId, tokenAddress, symbol, decimals, chainLabel, fromAddress, balance };
}
