/** The narrowest phone has room for so many characters of a size of 1, and the card of a chat for fewer. */
const ROOM = { page: 440, card: 400 };

/** As large as an amount has room for on one line: no digit of it may be cut off. */
export function amountSize(amount: string, largest: number, place: keyof typeof ROOM = 'page') {
  const fontSize = Math.min(largest, Math.floor(ROOM[place] / amount.length));
  return { fontSize, lineHeight: Math.round(1.2 * fontSize) };
}
