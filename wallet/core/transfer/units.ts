/*
 * Turns decimal text into whole token units and back by moving digits as text, so no
 * floating-point number can round them.
 */
import { WalletError } from '@/wallet/core/walletError';

/** Exact, without floating point: "0.1" with 18 decimals becomes 10^17 units. */
export function toUnits(amount: string, decimals: number): bigint {
  const match = /^(\d*)\.?(\d*)$/.exec(amount.trim());
  const [, whole = '', fraction = ''] = match ?? [];
  if (!match || whole + fraction === '') throw new WalletError('invalidAmount');
  // Zeros at the end don't count against the limit: "1.500" with 1 decimal keeps "5" and gives
  // 15n.
  const kept = fraction.replace(/0+$/, '');
  if (kept.length > decimals) throw new WalletError('tooManyDecimals', { decimals });
  return BigInt(whole + kept.padEnd(decimals, '0'));
}

export function fromUnits(units: bigint, decimals: number): string {
  // One digit more than the decimals leaves a zero before the point: 5n with 1 decimal is "05",
  // then "0.5".
  const digits = units.toString().padStart(decimals + 1, '0');
  const whole = digits.slice(0, digits.length - decimals);
  const fraction = digits.slice(digits.length - decimals).replace(/0+$/, '');
  return fraction ? `${whole}.${fraction}` : whole;
}
