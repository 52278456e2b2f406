import type { ChatPaymentToken, TokenBalanceRow } from '@/foundation/api/wallet/tokens';

/** The fields of a listed token that a payment needs. */
export function paymentTokenOf(row: TokenBalanceRow, fromAddress: string): ChatPaymentToken {
  const { chainId, tokenAddress, decimals, chainLabel, balance } = row;
  const symbol = row.symbol.trim() || 'TOKEN';
  return { chainId, tokenAddress, symbol, decimals, chainLabel, fromAddress, balance };
}
