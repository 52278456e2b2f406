import {
  formatAiDisplayText,
  parseAiMarkdownInlines,
  stripLinks,
  type AiMarkdownInline,
} from './markdownInlines';

export type AiMarkdownBlock =
  | { kind: 'code'; language: string; text: string }
  | { kind: 'table'; headers: string[]; rows: string[][] }
  | { kind: 'hr' }
  | { kind: 'heading'; level: number; inlines: AiMarkdownInline[] }
  | { kind: 'ordered_list'; index: number; inlines: AiMarkdownInline[] }
  | { kind: 'list' | 'quote' | 'paragraph'; inlines: AiMarkdownInline[] };

// Each block is a view: longer answers show the rest as plain text.
const MOST_BLOCKS = 1500;
const MOST_ROWS = 300;

const FENCE = /^\s{0,3}```([\w+-]*)\s*$/;
const RULE = /^\s{0,3}(?:-{3,}|\*{3,}|_{3,})\s*$/;
const HEADING = /^\s{0,3}(#{1,3})(?=\s)/;
const NUMBERED = /^\s*(\d+)\.(?=\s)/;
const BULLET = /^\s*[-*](?=\s)/;
const QUOTE = /^\s*>\s?/;
/** Other line breaks than LF: the text of an item, heading or quote can't contain one. */
const BREAK = /[\r\u2028\u2029]/;

function cellsOf(line: string): string[] {
  const inner = line.trim().replace(/^\|/, '').replace(/\|$/, '');
  return inner.split('|').map((cell) => cell.trim());
}
const isSeparator = (line: string) =>
  cellsOf(line).every((cell) => /^:?-{3,}:?$/.test(cell.replace(/\s+/g, '')));

const unbroken = (text: string) => (BREAK.test(text) ? undefined : text);

/** The text behind a marker and its spaces; undefined without a marker, or if the line is broken. */
const textAfter = (line: string, marker: RegExpExecArray | null): string | undefined =>
  marker ? unbroken(line.slice(marker[0].length).trimStart()) : undefined;

function headingText(line: string, marker: RegExpExecArray | null): string | undefined {
  const text = textAfter(line, marker)?.trimEnd();
  if (text !== '' || !marker) return text;
  // For a heading of spaces only, its last character is the text.
  const [last] =
    line.slice(marker[0].length + 1).match(/[^\r\n\u2028\u2029](?=[\r\u2028\u2029]*$)/) ?? [];
  return last;
}

const inlinesOf = (words: string) => parseAiMarkdownInlines(stripLinks(words));

interface ReadBlock {
  block: AiMarkdownBlock;
  /** The index of the next line. */
  next: number;
}

function readCode(lines: readonly string[], at: number): ReadBlock | undefined {
  const fence = FENCE.exec(lines[at] ?? '');
  if (!fence) return undefined;
  let end = at + 1;
  while (end < lines.length && FENCE.exec(lines[end] ?? '')?.[1] !== '') end += 1;
  const text = lines.slice(at + 1, end).join('\n');
  return { block: { kind: 'code', language: fence[1] ?? '', text }, next: end + 1 };
}

function readTable(lines: readonly string[], at: number): ReadBlock | undefined {
  const [header = '', separator] = lines.slice(at, at + 2);
  const isHeader = header.includes('|') && !isSeparator(header);
  if (!isHeader || separator === undefined || !isSeparator(separator)) return undefined;
  const rows: string[][] = [];
  let next = at + 2;
  for (; next < lines.length && rows.length < MOST_ROWS; next += 1) {
    const row = lines[next] ?? '';
    if (!row.includes('|') || isSeparator(row)) break;
    rows.push(cellsOf(row).map(formatAiDisplayText));
  }
  return {
    block: { kind: 'table', headers: cellsOf(header).map(formatAiDisplayText), rows },
    next,
  };
}

/** A block that is one line alone. */
function readLine(line: string): AiMarkdownBlock | undefined {
  if (RULE.test(line)) return { kind: 'hr' };
  const hashes = HEADING.exec(line);
  const heading = headingText(line, hashes);
  if (heading !== undefined) {
    return { kind: 'heading', level: hashes?.[1]?.length ?? 1, inlines: inlinesOf(heading) };
  }
  const number = NUMBERED.exec(line);
  const numbered = textAfter(line, number);
  if (numbered !== undefined) {
    return { kind: 'ordered_list', index: Number(number?.[1]), inlines: inlinesOf(numbered) };
  }
  const item = textAfter(line, BULLET.exec(line));
  return item === undefined ? undefined : { kind: 'list', inlines: inlinesOf(item) };
}

function quotedText(line: string): string | undefined {
  const marker = QUOTE.exec(line);
  return marker ? unbroken(line.slice(marker[0].length)) : undefined;
}

interface ParseResult {
  blocks: AiMarkdownBlock[];
  /** The end of the part that later text can't change, in characters and in blocks. */
  settledAt: number;
  settledBlocks: number;
}

/** Parses an answer, or the rest of one; `room` is the number of blocks still allowed. */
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
    // The last line may still grow, which can change the kind of the line before it.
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
    const several = readCode(lines, at) ?? readTable(lines, at);
    const block = several?.block ?? readLine(line);
    at = several?.next ?? at + 1;
    const quoted = quotedText(line);
    if (block) {
      close();
      blocks.push(block);
    } else if (quoted !== undefined) addLine('quote', quoted);
    else if (line.trim() === '') close();
    else addLine('paragraph', line);
  }
  close();
  return { blocks, settledAt: settled.at, settledBlocks: settled.blocks };
}

export const parseAiMarkdown = (text: string): AiMarkdownBlock[] =>
  parseBlocks(text, MOST_BLOCKS).blocks;

const OPEN_BOLD = /(?<![\w*])\*\*(?=\S|$)/g;

/** A growing answer may end within bold text, which is shown as bold already. */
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
 * Parses a growing answer: goes on at the last settled place, and returns unchanged blocks as the same objects, so that
 * only the end is rendered again.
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
