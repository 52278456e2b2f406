export interface AiMarkdownInline {
  text: string;
  kind?: 'code' | 'bold' | 'italic';
}

export type AiMarkdownBlock =
  | { kind: 'code'; language: string; text: string }
  | { kind: 'table'; headers: string[]; rows: string[][] }
  | { kind: 'hr' }
  | { kind: 'heading'; level: number; inlines: AiMarkdownInline[] }
  | { kind: 'ordered_list'; index: number; inlines: AiMarkdownInline[] }
  | { kind: 'list' | 'quote' | 'paragraph'; inlines: AiMarkdownInline[] };

// Each piece is a view or a text of its own: what lies beyond is shown as it was written.
const MOST_BLOCKS = 1500;
const MOST_INLINES = 500;
const MOST_ROWS = 300;

const ADDRESS = /0x[0-9a-fA-F]{40}/g;

/** Wallet addresses by their ends, as people compare them. */
const formatAiDisplayText = (text: string): string =>
  text.replace(ADDRESS, (address) => `${address.slice(0, 6)}…${address.slice(-4)}`);

/** Where a text stands next at or after a place. Remembered, so that no text is searched again and again. */
function finder(text: string, wanted: string) {
  let found = -2;
  return (from: number): number => {
    if (found === -1 || found >= from) return found;
    return (found = text.indexOf(wanted, from));
  };
}

/** Links lead nowhere here: what they are called stays. */
function stripLinks(text: string): string {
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

/** With a blank on its inner side a star is one: in sums, and before the names of arguments. */
const isStar = (mark: string, text: string, from: number, to: number) =>
  mark !== '`' && /^\s|\s$/.test((text[from] ?? '') + (text[to - 1] ?? ''));

const MARKS = [
  { mark: '`', letter: '`', kind: 'code' },
  { mark: '**', letter: '*', kind: 'bold' },
  { mark: '*', letter: '*', kind: 'italic' },
] as const;

export function parseAiMarkdownInlines(source: string): AiMarkdownInline[] {
  const text = formatAiDisplayText(source);
  // Each looks ahead from places of its own, which only ever move on.
  const begins = [finder(text, '`'), finder(text, '*')];
  const spans = MARKS.map(({ mark, letter, kind }) => {
    const [nextEnd, nextLine] = [finder(text, letter), finder(text, '\n')];
    return (at: number) => {
      const inside = at + mark.length;
      if (!text.startsWith(mark, at)) return [];
      const [end, line] = [nextEnd(inside), nextLine(inside)];
      const isWhole = end > inside && (line < 0 || end < line) && text.startsWith(mark, end);
      return isWhole && !isStar(mark, text, inside, end)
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

const FENCE = /^\s{0,3}```([\w+-]*)\s*$/;
const RULE = /^\s{0,3}(?:-{3,}|\*{3,}|_{3,})\s*$/;
const HEADING = /^\s{0,3}(#{1,3})(?=\s)/;
const NUMBERED = /^\s*(\d+)\.(?=\s)/;
const BULLET = /^\s*[-*](?=\s)/;
const QUOTE = /^\s*>\s?/;
/** No text of an item, heading or quote goes over one. */
const BREAK = /[\r\u2028\u2029]/;

function cellsOf(line: string): string[] {
  const inner = line.trim().replace(/^\|/, '').replace(/\|$/, '');
  return inner.split('|').map((cell) => cell.trim());
}
const isSeparator = (line: string) =>
  cellsOf(line).every((cell) => /^:?-{3,}:?$/.test(cell.replace(/\s+/g, '')));

/** What follows a marker and the white space behind it; undefined where the line is broken. */
function textAfter(line: string, marker: RegExpExecArray | null): string | undefined {
  const rest = marker ? line.slice(marker[0].length).trimStart() : '\r';
  return BREAK.test(rest) ? undefined : rest;
}

function headingText(line: string, marker: RegExpExecArray | null): string | undefined {
  const text = textAfter(line, marker)?.trimEnd();
  if (text !== '' || !marker) return text;
  // Of nothing but white space, its last character is the heading.
  const [last] =
    line.slice(marker[0].length + 1).match(/[^\r\n\u2028\u2029](?=[\r\u2028\u2029]*$)/) ?? [];
  return last;
}

interface ParseResult {
  blocks: AiMarkdownBlock[];
  /** Up to here the answer is settled, whatever follows: so many letters, and so many blocks. */
  settledAt: number;
  settledBlocks: number;
}

/** Reads an answer, or the rest of one behind `room` blocks less. */
function parseBlocks(text: string, room: number): ParseResult {
  // A line ends with LF, or with CR LF.
  const raw = text.split('\n');
  const last = raw.length - 1;
  const lines = raw.map((line, at) =>
    at < last && line.endsWith('\r') ? line.slice(0, -1) : line,
  );
  const blocks: AiMarkdownBlock[] = [];
  let open: { kind: 'paragraph' | 'quote'; lines: string[] } | undefined;
  const settled = { at: 0, blocks: 0, line: 0 };
  const inlinesOf = (words: string) => parseAiMarkdownInlines(stripLinks(words));
  const close = () => {
    const words = open?.lines.join('\n').trimEnd();
    if (open && words) blocks.push({ kind: open.kind, inlines: inlinesOf(words) });
    open = undefined;
  };
  const addLine = (kind: 'paragraph' | 'quote', line: string) => {
    if (open?.kind !== kind) {
      close();
      open = { kind, lines: [] };
    }
    open?.lines.push(line);
  };

  let at = 0;
  while (at < lines.length) {
    // The last line may still grow, and decides what the one before it is.
    if (!open && at < last) {
      for (; settled.line < at; settled.line += 1)
        settled.at += (raw[settled.line]?.length ?? 0) + 1;
      settled.blocks = blocks.length;
    }
    if (blocks.length >= room) {
      blocks.push({ kind: 'paragraph', inlines: [{ text: lines.slice(at).join('\n') }] });
      open = undefined;
      break;
    }
    const line = lines[at] ?? '';
    const following = lines[at + 1];
    const fence = FENCE.exec(line);
    if (fence) {
      close();
      let end = at + 1;
      while (end < lines.length && FENCE.exec(lines[end] ?? '')?.[1] !== '') end += 1;
      const code = lines.slice(at + 1, end).join('\n');
      blocks.push({ kind: 'code', language: fence[1] ?? '', text: code });
      at = end + 1;
      continue;
    }
    const isHeader = line.includes('|') && !isSeparator(line);
    if (isHeader && following !== undefined && isSeparator(following)) {
      close();
      const rows: string[][] = [];
      at += 2;
      for (; at < lines.length && rows.length < MOST_ROWS; at += 1) {
        const row = lines[at] ?? '';
        if (!row.includes('|') || isSeparator(row)) break;
        rows.push(cellsOf(row).map(formatAiDisplayText));
      }
      blocks.push({ kind: 'table', headers: cellsOf(line).map(formatAiDisplayText), rows });
      continue;
    }
    at += 1;
    if (RULE.test(line)) {
      close();
      blocks.push({ kind: 'hr' });
      continue;
    }
    const hashes = HEADING.exec(line);
    const heading = headingText(line, hashes);
    if (heading !== undefined) {
      close();
      blocks.push({
        kind: 'heading',
        level: hashes?.[1]?.length ?? 1,
        inlines: inlinesOf(heading),
      });
      continue;
    }
    const number = NUMBERED.exec(line);
    const numbered = textAfter(line, number);
    if (numbered !== undefined) {
      close();
      blocks.push({
        kind: 'ordered_list',
        index: Number(number?.[1]),
        inlines: inlinesOf(numbered),
      });
      continue;
    }
    const quote = QUOTE.exec(line);
    const quoted = quote ? line.slice(quote[0].length) : '\r';
    if (!BREAK.test(quoted)) {
      addLine('quote', quoted);
      continue;
    }
    const item = textAfter(line, BULLET.exec(line));
    if (item !== undefined) {
      close();
      blocks.push({ kind: 'list', inlines: inlinesOf(item) });
    } else if (line.trim() === '') close();
    else addLine('paragraph', line);
  }
  close();
  return { blocks, settledAt: settled.at, settledBlocks: settled.blocks };
}

export const parseAiMarkdown = (text: string): AiMarkdownBlock[] =>
  parseBlocks(text, MOST_BLOCKS).blocks;

const OPEN_BOLD = /(?<![\w*])\*\*(?=\S|$)/g;

/** An answer that is still written may end within bold words: they show as such. */
export function closeOpenBold(blocks: AiMarkdownBlock[]): AiMarkdownBlock[] {
  const block = blocks.at(-1);
  if (!block || !('inlines' in block)) return blocks;
  const run = block.inlines.at(-1);
  const open = run && !run.kind ? [...run.text.matchAll(OPEN_BOLD)].at(-1) : undefined;
  if (!run || !open) return blocks;
  const ends: AiMarkdownInline[] = [
    { text: run.text.slice(0, open.index) },
    { text: run.text.slice(open.index + open[0].length), kind: 'bold' },
  ];
  const inlines = [...block.inlines.slice(0, -1), ...ends.filter(({ text }) => text !== '')];
  return [...blocks.slice(0, -1), { ...block, inlines }];
}

/** The words of an answer in one line, without their marks. */
export const markdownToPlainText = (text: string): string =>
  parseAiMarkdown(text)
    .flatMap((block) => {
      if ('inlines' in block) return block.inlines.map((run) => run.text).join('');
      if (block.kind === 'table') return [block.headers, ...block.rows].flat();
      return block.kind === 'code' ? block.text : [];
    })
    .join(' ')
    .replace(/\s+/g, ' ');

/**
 * For an answer that grows: reads on where the last reading was sure, and gives what has not changed as
 * the same record, so that only the end is drawn again.
 */
export function createIncrementalMarkdownParser(): (text: string) => AiMarkdownBlock[] {
  let known = '';
  let last: ParseResult = { blocks: [], settledAt: 0, settledBlocks: 0 };
  return (text) => {
    if (text === known) return last.blocks;
    if (!text.startsWith(known)) last = { blocks: [], settledAt: 0, settledBlocks: 0 };
    const { settledAt, settledBlocks } = last;
    const rest = parseBlocks(text.slice(settledAt), MOST_BLOCKS - settledBlocks);
    const end = settledBlocks + rest.blocks.length - 1;
    const blocks = [
      ...last.blocks.slice(0, settledBlocks),
      ...rest.blocks.map((block, index) => {
        const at = settledBlocks + index;
        const before = last.blocks[at];
        const isSame = at < end && before && JSON.stringify(before) === JSON.stringify(block);
        return isSame ? before : block;
      }),
    ];
    known = text;
    last = {
      blocks,
      settledAt: settledAt + rest.settledAt,
      settledBlocks: settledBlocks + rest.settledBlocks,
    };
    return blocks;
  };
}
