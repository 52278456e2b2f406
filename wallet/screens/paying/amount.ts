import type { ChatPaymentToken } from '@/foundation/api/walletTokens';
import { fromUnits, toUnits } from '@/wallet/core/transfer/units';

const LONGEST = 18;
/** More than any token has, so that two amounts can be compared to the last digit. */
const FINEST = 36;

/** The amount after something was typed; what can't become one changes nothing. */
export function typedAmount(before: string, typed: string): string {
  // Pasted in one piece, "1,234" may mean a thousand times as much.
  if (/,\d{3}$/.test(typed)) return before;
  const next = typed
    .replace(',', '.')
    .replace(/^\./, '0.')
    .replace(/^0+(?=\d)/, '');
  const isAmount = /^(\d+\.?\d*)?$/.test(next);
  const isTooLong = next.length > before.length && next.length > LONGEST && !next.endsWith('.');
  return isAmount && !isTooLong ? next : before;
}

const exact = (amount: string) => toUnits(amount, FINEST);

/** Undefined for an amount that can be paid. */
export function problemOf(
  amount: string,
  { balance, decimals }: Pick<ChatPaymentToken, 'balance' | 'decimals'>,
): 'missing' | 'exceedsBalance' | 'tooFine' | undefined {
  if (!/[1-9]/.test(amount)) return 'missing';
  const fraction = amount.split('.')[1]?.replace(/0+$/, '') ?? '';
  if (decimals !== null && fraction.length > decimals) return 'tooFine';
  const isKnown = /^\d+(\.\d*)?$/.test(balance ?? '');
  return isKnown && exact(amount) > exact(balance ?? '') ? 'exceedsBalance' : undefined;
}

const COIN_DECIMALS = 18;

/** Six places of the network's coin; less than that is next to nothing. */
export function formatFeeWei(fee: string | undefined, coin: string): string {
  if (!fee) return '—';
  const coins = Number(fromUnits(BigInt(fee), COIN_DECIMALS));
  return `${coins < 0.000001 ? '<0.000001' : coins.toFixed(6)} ${coin}`.trim();
}
