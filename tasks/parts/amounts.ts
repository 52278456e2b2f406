import { groupDigits } from '@/wallet/core/assets/format';

const DECIMAL = /^([+-]?)0*(\d+)(?:\.(\d*))?$/;
const MOST_DIGITS = 18;

/** Decimal text with at most so many digits behind the point: cut, never rounded up, and none lost before it. */
export function formatTaskCenterAmount(value: string | null | undefined, digits = 6): string {
  const amount = value?.trim() ?? '';
  if (!amount) return '0';
  const [, sign = '', whole = '', behind = ''] = DECIMAL.exec(amount) ?? [];
  if (!whole) return amount;
  const fraction = behind.slice(0, Math.min(digits, MOST_DIGITS)).replace(/0+$/, '');
  const cut = fraction ? `${whole}.${fraction}` : whole;
  return sign === '-' && cut !== '0' ? `-${cut}` : cut;
}

/** As `formatTaskCenterAmount`, with commas between groups of three digits. */
export function formatBalance(value: string | number | null | undefined, digits = 2): string {
  const cut = formatTaskCenterAmount(typeof value === 'number' ? String(value) : value, digits);
  return cut.startsWith('-') ? `-${groupDigits(cut.slice(1))}` : groupDigits(cut);
}

export const isNegativeAmount = (delta: string): boolean => delta.trim().startsWith('-');

/** Without its sign. */
export const absoluteAmount = (delta: string): string => delta.trim().replace(/^[+-]/, '');

/** The balance in whole points, as fractions can't be spent. */
export function wholePoints(balance: string): number {
  const whole = Number(formatTaskCenterAmount(balance, 0));
  return Number.isSafeInteger(whole) && whole > 0 ? whole : 0;
}

export const isPositiveAmount = (value: string): boolean => Number.parseFloat(value) > 0;
