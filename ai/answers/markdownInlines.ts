export interface AiMarkdownInline {
  text: string;
  kind?: 'code' | 'bold' | 'italic';
}

// Each run is a text element: longer paragraphs show the rest as plain text.
const MOST_INLINES = 500;

const ADDRESS = /0x[0-9a-fA-F]{40}/g;

/** Wallet addresses by their ends, as people compare them. */
export const formatAiDisplayText = (text: string): string =>
  text.replace(ADDRESS, (address) => `${address.slice(0, 6)}…${address.slice(-4)}`);

/**
 * Finds the next place of a text at or after an index. The result is remembered, so that long texts aren't searched
 * again and again.
 */
function finder(text: string, wanted: string) {
  let found = -2;
  return (from: number): number => {
    if (found === -1 || found >= from) return found;
    return (found = text.indexOf(wanted, from));
  };
}

/** Links can't be opened in answers, so only their text is kept. */
export function stripLinks(text: string): string {
  const nextEnd = finder(text, ']');
  const nextClose = finder(text, ')');
  let plain = '';
  let done = 0;
  for (let open = text.indexOf('['); open >= 0; open = text.indexOf('[', open + 1)) {
    const end = nextEnd(open + 1);
    if (end < 0) break;
    const close = text[end + 1] === '(' ? nextClose(end + 2) : -1;
    if (end === open + 1 || close <= end + 2) continue;
    plain += text.slice(done, open) + text.slice(open + 1, end);
    done = close + 1;
    open = close;
  }
  return plain + text.slice(done);
}

const isBlank = (letter: string | undefined) => letter !== undefined && /\s/.test(letter);

/** A star with a space on its inner side is no mark, as in sums and before names of arguments. */
const isStar = (text: string, from: number, to: number) =>
  isBlank(text[from]) || isBlank(text[to - 1]);

/** After the last bold word. */
const AT_END = /^\*\*(?:$|[\s.,;:!?)，。；：！？）])/;

/**
 * Two stars may have a space on their inner side, as in "**Note: **see", but not on both: that is a sign of a sum. After
 * a space they begin bold words if the `next` ones end them, as in "**all, **now**".
 */
const areStars = (text: string, from: number, to: number, next: number) =>
  (isBlank(text[from]) && isBlank(text[from - 3])) ||
  (isBlank(text[to - 1]) &&
    next > 0 &&
    !isBlank(text[next - 1]) &&
    AT_END.test(text.slice(next, next + 3)));

const MARKS = [
  { mark: '`', letter: '`', kind: 'code' },
  { mark: '**', letter: '*', kind: 'bold' },
  { mark: '*', letter: '*', kind: 'italic' },
] as const;

export function parseAiMarkdownInlines(source: string): AiMarkdownInline[] {
  const text = formatAiDisplayText(source);
  // Each finder searches from its own position, which only moves forward.
  const begins = [finder(text, '`'), finder(text, '*')];
  const nextStars = finder(text, '**');
  const isSpan = {
    '`': () => true,
    '*': (from: number, to: number) => !isStar(text, from, to),
    '**': (from: number, to: number, line: number) => {
      const next = nextStars(to + 2);
      return !areStars(text, from, to, line < 0 || next < line ? next : -1);
    },
  };
  const spans = MARKS.map(({ mark, letter, kind }) => {
    const [nextEnd, nextLine] = [finder(text, letter), finder(text, '\n')];
    return (at: number) => {
      const inside = at + mark.length;
      if (!text.startsWith(mark, at)) return [];
      const [end, line] = [nextEnd(inside), nextLine(inside)];
      const isWhole = end > inside && (line < 0 || end < line) && text.startsWith(mark, end);
      return isWhole && isSpan[mark](inside, end, line)
        ? [{ kind, text: text.slice(inside, end), after: end + mark.length }]
        : [];
    };
  });
  const runs: AiMarkdownInline[] = [];
  let done = 0;
  let at = 0;
  while (runs.length < MOST_INLINES) {
    const found = begins.map((next) => next(at)).filter((place) => place >= 0);
    if (found.length === 0) break;
    const begin = Math.min(...found);
    const [span] = spans.flatMap((spanAt) => spanAt(begin));
    at = begin + 1;
    if (!span) continue;
    if (begin > done) runs.push({ text: text.slice(done, begin) });
    runs.push({ text: span.text, kind: span.kind });
    at = done = span.after;
  }
  if (done < text.length) runs.push({ text: text.slice(done) });
  return runs;
}
