import type { TokenBalanceRow } from '@/foundation/api/wallet/tokens';
import { formatTokenAmount, formatUsdCompact } from '@/wallet/core/assets/format';

const numberOf = (text: string | null) => {
  const value = Number(text ?? 0);
  return Number.isFinite(value) ? value : 0;
};

export interface WalletTotal {
  large: string;
  /** The line below the large text: that it is a sum, or what the token is worth. */
  small?: 'sum' | { worth: string };
}

/** The large number of a wallet: the balance of a single token, or the total value of several. For reading only. */
export function totalOf(rows: readonly TokenBalanceRow[]): WalletTotal {
  const [only, ...others] = rows;
  if (only && others.length === 0) {
    const large = `${formatTokenAmount(only.balance)} ${only.symbol}`.trim();
    return only.valueUsd ? { large, small: { worth: formatUsdCompact(only.valueUsd) } } : { large };
  }
  const sum = rows.reduce((total, { valueUsd }) => total + numberOf(valueUsd), 0);
  return sum > 0 ? { large: formatUsdCompact(String(sum)), small: 'sum' } : { large: '0' };
}

/** The token suggested for receiving: the most valuable one with a balance. */
export function receiveTokenOf(rows: readonly TokenBalanceRow[]): TokenBalanceRow | undefined {
  const held = rows.filter(({ balance }) => numberOf(balance) > 0);
  const [first, ...rest] = held.length > 0 ? held : rows;
  return rest.reduce(
    (best, row) => (best && numberOf(row.valueUsd) > numberOf(best.valueUsd) ? row : best),
    first,
  );
}
