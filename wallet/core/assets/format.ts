import { perLocale } from '@/foundation/i18n/perLocale';

const NOTHING = '—';

/** For reading only: the amounts that are paid stay decimal text. */
function shown(text: string | null | undefined, format: (value: number) => string): string {
  if (!text?.trim()) return NOTHING;
  const value = Number.parseFloat(text);
  return Number.isNaN(value) ? text : format(value);
}

const grouped = perLocale((locale) => new Intl.NumberFormat(locale, { maximumFractionDigits: 2 }));

/** Keeps every digit of a decimal text, as for paid amounts. */
export const groupDigits = (amount: string): string =>
  amount.replace(/^\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ','));

export const formatTokenAmount = (amount: string | null | undefined): string =>
  shown(amount, (value) => {
    if (value === 0) return '0';
    if (value < 0.0001) return '<0.0001';
    if (value < 1) return value.toFixed(4);
    if (value < 1000) return value.toFixed(2);
    // Larger numbers aren't exact: they keep the digits of the text.
    if (value > Number.MAX_SAFE_INTEGER) return groupDigits(String(amount).replace(/\..*/, ''));
    return grouped().format(value);
  });

/** A balance, cut off and not rounded, so that nobody types more than they have. */
export function formatAvailable(balance: string | null): string {
  const shortened = balance?.replace(/(\.\d{6})\d+$/, '$1') ?? NOTHING;
  // A tiny balance isn't shown as zero.
  return Number(shortened) === 0 && Number(balance) > 0 ? '<0.000001' : groupDigits(shortened);
}

const STEPS = [
  [1_000_000_000, 'B'],
  [1_000_000, 'M'],
  [1000, 'K'],
] as const;

export const formatUsdCompact = (amount: string | null | undefined): string =>
  shown(amount, (value) => {
    const [size, letter] = STEPS.find(([least]) => value >= least) ?? [1, ''];
    return `$${(value / size).toFixed(2)}${letter}`;
  });

export function formatWalletAddress(
  address: string | null | undefined,
  { head = 6, tail = 4 }: { head?: number; tail?: number } = {},
): string {
  const text = address?.trim();
  if (!text) return NOTHING;
  return text.length <= head + tail + 3 ? text : `${text.slice(0, head)}...${text.slice(-tail)}`;
}
