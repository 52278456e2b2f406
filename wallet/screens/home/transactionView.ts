import type { WalletTransaction } from '@/foundation/api/wallet';
import { perLocale } from '@/foundation/i18n/perLocale';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { groupDigits } from '@/wallet/core/assets/format';

export type Direction = 'in' | 'out' | 'other';

/** Seen from the wallet; what it sent to itself has come in. */
export function directionOf(
  { fromAddress, toAddress }: WalletTransaction,
  wallet: string,
): Direction {
  if (isSameAddress(toAddress, wallet)) return 'in';
  return isSameAddress(fromAddress, wallet) ? 'out' : 'other';
}

const SIGNS: Record<Direction, string> = { in: '+', out: '-', other: '' };

/** The amount as the chain has it, never rounded. */
export const signedAmount = (
  { amount, symbol }: WalletTransaction,
  direction: Direction,
): string =>
  amount ? `${SIGNS[direction]}${groupDigits(amount)} ${symbol}`.trim() : symbol || '—';

const DAY = { month: 'numeric', day: 'numeric' } as const;
const dayAndTime = perLocale(
  (locale) => new Intl.DateTimeFormat(locale, { ...DAY, hour: '2-digit', minute: '2-digit' }),
);
const dayAndYear = perLocale(
  (locale) => new Intl.DateTimeFormat(locale, { ...DAY, year: 'numeric' }),
);

/** Day and time, or the whole date of another year; a text that is no time stays as it came. */
export function formatTransactionTime(text: string): string {
  if (!text.trim()) return '—';
  const time = new Date(text);
  if (Number.isNaN(time.getTime())) return text;
  const isThisYear = time.getFullYear() === new Date().getFullYear();
  return (isThisYear ? dayAndTime() : dayAndYear()).format(time);
}
