/** So many digits at full size fill the narrowest phone. */
const ROOM = 440;

/** As large as an amount has room for on one line: no digit of it may be cut off. */
export function amountSize(amount: string, largest: number) {
  const fontSize = Math.min(largest, Math.floor(ROOM / amount.length));
  return { fontSize, lineHeight: Math.round(1.2 * fontSize) };
}
