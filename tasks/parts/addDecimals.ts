/**
 * Sums two unsigned decimal texts as whole counts of the 18th decimal, so '0.1' and '0.2' make
 * exactly '0.3'.
 */
const DECIMAL = /^(\d+)(?:\.(\d*))?$/;
const DIGITS = 18;

const unitsOf = (text: string): bigint => {
  const [, whole = '0', behind = ''] = DECIMAL.exec(text.trim()) ?? [];
  return BigInt(whole + behind.slice(0, DIGITS).padEnd(DIGITS, '0'));
};

/** Adds decimal texts exactly; an invalid one counts as 0. */
export function addDecimals(one: string, other: string): string {
  // Padding keeps a digit before the point.
  const digits = String(unitsOf(one) + unitsOf(other)).padStart(DIGITS + 1, '0');
  return `${digits.slice(0, -DIGITS)}.${digits.slice(-DIGITS)}`.replace(/\.?0+$/, '');
}
