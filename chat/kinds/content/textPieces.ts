/** A run of plain text, or an address that opens when tapped. */
export type TextPiece = { text: string; url?: string };

// Chinese punctuation and quotation marks stand right behind an address, without a blank.
const ADDRESS = /(?:https?:\/\/|www\.)[^\s<>"“”‘’「」『』《》【】（），。；：！？、]+/gi;

const count = (text: string, character: string) => text.split(character).length - 1;

/** An address without the end of the sentence around it: a closing bracket stays when it was opened inside. */
function withoutSentenceEnd(address: string): string {
  const loose: Record<string, number> = {
    ')': count(address, ')') - count(address, '('),
    ']': count(address, ']') - count(address, '['),
  };
  let end = address.length;
  for (; end > 0; end -= 1) {
    const last = address.charAt(end - 1);
    const closed = loose[last] ?? 0;
    if (closed > 0) loose[last] = closed - 1;
    else if (!/[.,;:!?'*_~]/.test(last)) break;
  }
  return address.slice(0, end);
}

/** Splits a text at its links. Only web addresses become links, since people tap what others wrote. */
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
