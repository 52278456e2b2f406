/** A run of plain text, or an address that opens when tapped. */
export type TextPiece = { text: string; url?: string };

// Chinese punctuation and quotation marks stand right behind an address, without a blank.
const ADDRESS = /(?:https?:\/\/|www\.)[^\s<>"“”‘’「」『』《》【】（），。；：！？、]+/gi;
const OPENING: Record<string, string> = { ')': '(', ']': '[' };

const count = (text: string, character: string) => text.split(character).length - 1;

/** Without what belongs to the sentence around it: a closing bracket stays when it was opened inside. */
function withoutSentenceEnd(address: string): string {
  const last = address.at(-1) ?? '';
  const opening = OPENING[last];
  const isLoose = opening !== undefined && count(address, last) > count(address, opening);
  return isLoose || /[.,;:!?'*_~]/.test(last) ? withoutSentenceEnd(address.slice(0, -1)) : address;
}

/** Only web addresses become links: people tap what others wrote. */
export function textPieces(text: string): TextPiece[] {
  const pieces: TextPiece[] = [];
  let at = 0;
  for (const { 0: found, index } of text.matchAll(ADDRESS)) {
    const address = withoutSentenceEnd(found);
    const isInsideWord = /[A-Za-z0-9@._-]$/.test(text.slice(0, index)) && /^www/i.test(address);
    if (isInsideWord || !/^(?:https?:\/\/|www\.)[^/?#.]/i.test(address)) continue;
    if (index > at) pieces.push({ text: text.slice(at, index) });
    pieces.push({ text: address, url: /^http/i.test(address) ? address : `https://${address}` });
    at = index + address.length;
  }
  if (at < text.length) pieces.push({ text: text.slice(at) });
  return pieces;
}
