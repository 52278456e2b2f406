import { isNativeToken, type ChatPaymentToken } from '@/foundation/api/wallet/tokens';
import { fromUnits, toUnits } from '@/wallet/core/transfer/units';

const LONGEST = 18;
/** More than any token has, so that two amounts can be compared to the last digit. */
const FINEST = 36;

/** Amounts such as "1,234": the comma is a thousands separator in some countries, and a decimal point in others. */
const isUnclear = (text: string) => /^[1-9]\d{0,2},\d{3}$/.test(text);

/** The number without currency signs and thousands separators, as in "$1,234.50" or "1.234,50 TUSD". */
function bareAmount(text: string): string {
  const [, number = text] = /^[^\d.,]*([\d.,][\d.,\s'’]*)[^\d.,]*$/.exec(text) ?? [];
  const bare = number.trim().replace(/[\s'’](?=\d{3}(?!\d))/g, '');
  if (/^[1-9]\d{0,2}(,\d{3})+(\.\d*)?$/.test(bare)) return bare.replaceAll(',', '');
  if (/^[1-9]\d{0,2}(\.\d{3})+,\d*$/.test(bare)) return bare.replaceAll('.', '');
  return bare;
}

/** The amount after something was typed or pasted; invalid input leaves it as it was. */
export function normalizeAmountInput(before: string, keyed: string): string {
  // Chinese keyboards also have wide digits, and write a point as a full stop.
  const typed = keyed.normalize('NFKC').replace('。', '.');
  if (isUnclear(typed.trim())) return typed.trim();
  // A negative amount is refused, and not turned into a positive one.
  if (/^\s*[-−–]/.test(typed)) return before;
  const isKey = typed.length === before.length + 1 && typed.startsWith(before);
  const next = (isKey ? typed : bareAmount(typed))
    .replace(',', '.')
    .replace(/^\./, '0.')
    .replace(/^0+(?=\d)/, '');
  const isAmount = /^(\d{1,36}(\.\d{0,36})?)?$/.test(next);
  const isTooLong = isKey && next.length > LONGEST && !next.endsWith('.');
  return isAmount && !isTooLong ? next : before;
}

const exact = (amount: string) => toUnits(amount, FINEST);

/** Undefined for an amount that can be paid. */
export function validateAmount(
  amount: string,
  { balance, decimals }: Pick<ChatPaymentToken, 'balance' | 'decimals'>,
): 'unclear' | 'missing' | 'exceedsBalance' | 'tooFine' | undefined {
  if (isUnclear(amount)) return 'unclear';
  if (!/[1-9]/.test(amount)) return 'missing';
  const fraction = amount.split('.')[1]?.replace(/0+$/, '') ?? '';
  if (decimals !== null && fraction.length > decimals) return 'tooFine';
  const isKnown = /^\d+(\.\d*)?$/.test(balance ?? '');
  return isKnown && exact(amount) > exact(balance ?? '') ? 'exceedsBalance' : undefined;
}

const COIN_DECIMALS = 18;

/** Whether an amount leaves too few coins for the network fee, which is paid in the same coin. */
export const leavesNoFee = (
  amount: string,
  { balance, tokenAddress }: Pick<ChatPaymentToken, 'balance' | 'tokenAddress'>,
  fee: string,
): boolean =>
  isNativeToken(tokenAddress) &&
  /^\d+(\.\d*)?$/.test(balance ?? '') &&
  exact(amount) + exact(fromUnits(BigInt(fee), COIN_DECIMALS)) > exact(balance ?? '');

/** As `formatFeeWei`, without zeros at the end: two coins are "2". */
export function formatShortFee(fee: string | undefined, coin: string): string {
  if (!fee) return '—';
  const millionths = BigInt(fee) / 10n ** 12n;
  const coins = BigInt(fee) > 0n && millionths === 0n ? '<0.000001' : fromUnits(millionths, 6);
  return `${coins} ${coin}`.trim();
}

/** Six places of the network's coin; less than that is next to nothing. */
export function formatFeeWei(fee: string | undefined, coin: string): string {
  if (!fee) return '—';
  const coins = Number(fromUnits(BigInt(fee), COIN_DECIMALS));
  return `${coins < 0.000001 ? '<0.000001' : coins.toFixed(6)} ${coin}`.trim();
}
