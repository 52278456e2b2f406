const MOST_PARTS = 50_000;
const DEEPEST = 64;
const [QUOTE, BACKSLASH, COMMA] = [0x22, 0x5c, 0x2c];
const isOpening = (letter: number) => letter === 0x5b || letter === 0x7b;
const isClosing = (letter: number) => letter === 0x5d || letter === 0x7d;

function endOfString(text: string, start: number): number {
  for (let at = text.indexOf('"', start + 1); at >= 0; at = text.indexOf('"', at + 1)) {
    let slashes = 0;
    while (text.charCodeAt(at - 1 - slashes) === BACKSLASH) slashes += 1;
    if (slashes % 2 === 0) return at;
  }
  return text.length;
}

/**
 * Whether a text is quick to read as JSON: millions of tiny parts, or one within the other, take a hundred
 * times as long as the same length in words, and everybody waits meanwhile.
 */
export function isCheapToParse(text: string, mostParts = MOST_PARTS): boolean {
  let parts = 0;
  let depth = 0;
  for (let at = 0; at < text.length; at += 1) {
    const letter = text.charCodeAt(at);
    if (letter === QUOTE) at = endOfString(text, at);
    else if (isClosing(letter)) depth -= 1;
    else if (isOpening(letter) || letter === COMMA) {
      parts += 1;
      if (isOpening(letter)) depth += 1;
      if (parts > mostParts || depth > DEEPEST) return false;
    }
  }
  return true;
}

/** Characters that reverse text, as such or escaped ("\u202e"); behind an escaped backslash, that is plain text. */
const TURNS = /[\u202D\u202E]|(?<!\\)((?:\\\\)*)\\u202[de]/gi;

/**
 * The same JSON without the characters that reverse the text behind them: "anroV" could look like Vorna, and a program
 * like a picture. The invisible end of such a turn replaces them: around a gap, the rest could join to another one.
 */
export const withoutBidiOverrides = (text: string): string => text.replace(TURNS, '$1\u202C');
