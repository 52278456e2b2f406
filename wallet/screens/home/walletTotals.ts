import type { TokenBalanceRow } from '@/foundation/api/wallet/tokens';
import { formatTokenAmount, formatUsd, formatUsdCompact } from '@/wallet/core/assets/format';

const numberOf = (text: string | null) => {
  const value = Number(text ?? 0);
  return Number.isFinite(value) ? value : 0;
};

export interface WalletTotal {
  large: string;
  /** What the large text means. */
  small?: 'sum' | { worth: string };
}

/** One token shows its own amount; several show what they are worth together. For reading only. */
export function totalOf(rows: readonly TokenBalanceRow[]): WalletTotal {
  const [only, ...others] = rows;
  if (only && others.length === 0) {
    const large = `${formatTokenAmount(only.balance)} ${only.symbol}`.trim();
    return only.valueUsd ? { large, small: { worth: formatUsdCompact(only.valueUsd) } } : { large };
  }
  const sum = rows.reduce((total, { valueUsd }) => total + numberOf(valueUsd), 0);
  return sum > 0 ? { large: formatUsd(sum), small: 'sum' } : { large: '0' };
}

/** What somebody most likely wants to be sent: the most valuable token that they have some of. */
export function receiveTokenOf(rows: readonly TokenBalanceRow[]): TokenBalanceRow | undefined {
  const held = rows.filter(({ balance }) => numberOf(balance) > 0);
  const [first, ...rest] = held.length > 0 ? held : rows;
  return rest.reduce(
    (best, row) => (best && numberOf(row.valueUsd) > numberOf(best.valueUsd) ? row : best),
    first,
  );
}
