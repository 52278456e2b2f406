/*
 * Pins down how answers are parsed: into blocks, into runs within a block, piece by piece while
 * growing, and in reasonable time for hostile lengths of repeated marks. The block cases go
 * through short(), which writes the parsed result as compact strings. The incremental parser is
 * held against parseAiMarkdown, which thus serves as the reference for it.
 */
import { describe, expect, it } from 'vitest';
import { timeOf } from '@/tests/timeOf';
import { createIncrementalMarkdownParser, parseAiMarkdown, closeOpenBold } from './markdown';
import { parseAiMarkdownInlines } from './markdownInlines';

/** Blocks in short: their kind and their words, marked again. */
function short(text: string): string[] {
  const marks = { code: '`', bold: '**', italic: '*' };
  return parseAiMarkdown(text).map((block) => {
    if (block.kind === 'hr') return 'hr';
    if (block.kind === 'code') return `code ${block.language}: ${block.text}`;
    if (block.kind === 'table')
      return `table ${[block.headers, ...block.rows].map((row) => row.join()).join('/')}`;
    const words = block.inlines.map(({ text: run, kind }) =>
      kind ? marks[kind] + run + marks[kind] : run,
    );
    // Headings give their level and numbered items their index, as in 'heading2' or
    // 'ordered_list7'; the other kinds add nothing.
    const detail = 'level' in block ? block.level : 'index' in block ? block.index : '';
    return `${block.kind}${detail}: ${words.join('')}`;
  });
}

// Many cases show what is not Markdown here. '``` js' with a space is no fence, so it stays a
// paragraph and the closing fence opens an empty code block. '1.5 apples' and a bare '1.' lack the
// space after the dot and are no list items.
it.each([
  ['', []],
  [' \n\n', []],
  ['one\n two \n\nthree', ['paragraph: one\n two', 'paragraph: three']],
  ['Title\n---', ['paragraph: Title', 'hr']],
  ['```json\n{}\n```\nafter', ['code json: {}', 'paragraph: after']],
  ['``` js\nx\n```', ['paragraph: ``` js\nx', 'code : ']],
  ['```\n\n# no', ['code : \n# no']],
  ['a | b\n--- | :---:\n1 | 2\nafter', ['table a,b/1,2', 'paragraph: after']],
  ['a | b\n---', ['table a,b']],
  ['# a | b\n|---|\n| 1 |', ['table # a,b/1']],
  ['|---|\nx', ['paragraph: |---|\nx']],
  ['***', ['hr']],
  ['* * *', ['list: * *']],
  ['## Title ##', ['heading2: Title ##']],
  ['#### no\n#no', ['paragraph: #### no\n#no']],
  ['#  ', ['heading1:  ']],
  ['# a\rb', ['paragraph: # a\rb']],
  ['007. x\n1.5 apples\n1.', ['ordered_list7: x', 'paragraph: 1.5 apples\n1.']],
  ['> a\n> b\n\n>', ['quote: a\nb']],
  ['see [docs](http://x.y) and ![a](b(c))', ['paragraph: see docs and !a)']],
  ['a\r\n\r\nb', ['paragraph: a', 'paragraph: b']],
] as const)('%j is %j', (text, blocks) => expect(short(text)).toEqual(blocks));

describe('runs of a text', () => {
  // 0x and 40 hex digits: long enough to be shortened to its ends, unlike the 0X12 beside it.
  const address = `0x${'aB12'.repeat(10)}`;
  it.each([
    ['**bold** and *it*', [['bold', 'bold'], [' and '], ['it', 'italic']]],
    ['`**x**`', [['**x**', 'code']]],
    ['***x***', [['*'], ['x', 'bold'], ['*']]],
    ['2*3*4 * `', [['2'], ['3', 'italic'], ['4 * `']]],
    ['*a\nb*', [['*a\nb*']]],
    ['2 * 3 * 4 ** 5 ** 6', [['2 * 3 * 4 ** 5 ** 6']]],
    ['f(*args, **kwargs), **b**', [['f(*args, **kwargs), '], ['b', 'bold']]],
    ['**重点： **请看**这里**', [['重点： ', 'bold'], ['请看'], ['这里', 'bold']]],
    ['** bold **\n**a**', [[' bold ', 'bold'], ['\n'], ['a', 'bold']]],
    ['` a `', [[' a ', 'code']]],
    [`${address} 0X12`, [['0xaB12…aB12 0X12']]],
  ])('%j', (text, runs) =>
    expect(
      parseAiMarkdownInlines(text).map(({ text: run, kind }) => (kind ? [run, kind] : [run])),
    ).toEqual(runs),
  );
});

/**
 * Every part has a heading, a paragraph, a list, a table and code. Lines end with LF but parts
 * with CR LF, so that a cut can fall between the two: the first five parts take 80 characters
 * each, and the cut at 399 leaves a CR whose LF is still to come.
 */
const LONG = Array.from({ length: 60 }, (_, at) =>
  [
    `## Part ${at}`,
    `Some **words** about ${at}`,
    '',
    '- one',
    '- two',
    'a | b',
    '--- | ---',
    '1 | 2',
    '',
    '```',
    'x',
    '```',
  ].join('\n'),
).join('\r\n');

it('a growing answer reads like a whole one, and only its end becomes new', () => {
  const read = createIncrementalMarkdownParser();
  let before = read('');
  for (let length = 0; length <= LONG.length; length += 7) {
    const text = LONG.slice(0, length);
    const blocks = read(text);
    expect(blocks).toEqual(parseAiMarkdown(text));
    // Compares by identity, not by content: finds the first block that was replaced by a new
    // object or is gone, or -1 if all were kept.
    const changed = before.findIndex((block, at) => block !== blocks[at]);
    // The last block may change with the next line, as when it turns out to be the head of a table.
    if (changed >= 0) expect(changed).toBeGreaterThanOrEqual(before.length - 2);
    before = blocks;
  }
  // This text doesn't continue the known one, so the parser has to forget its settled blocks and
  // start again.
  expect(read('Another')).toEqual(parseAiMarkdown('Another'));
});

// The marks in '2**3' follow a word character and open nothing. In '**x** and **' nothing follows
// the last marks yet, so they vanish without leaving an empty bold run.
it.each([
  ['1. a **bo', ['a ', 'bold:bo']],
  ['**x** and **', ['bold:x', ' and ']],
  ['2**3', ['2**3']],
])('an answer that ends at %j shows no marks half done', (text, runs) => {
  const [block] = closeOpenBold(parseAiMarkdown(text));
  const inlines = block && 'inlines' in block ? block.inlines : [];
  expect(inlines.map((run) => (run.kind ? `${run.kind}:${run.text}` : run.text))).toEqual(runs);
});

it.each(['[', '*', '`', '[a](', '**a', '| ', ' ', '\r', '1. ', '# ', '*a*', '- a\n', '0x', '***'])(
  'a hundred thousand letters of %j take no time',
  async (piece) => {
    // repeat() drops the fraction, so a piece of three characters comes 33,333 times. The x in
    // front keeps the first line from starting with a mark.
    const text = `x${piece.repeat(100_000 / piece.length)}`;
    // Measures again until it is fast enough, so that one slow moment of the machine doesn't fail
    // the test.
    await expect.poll(() => timeOf(() => parseAiMarkdown(text))).toBeLessThan(400);
    // Blocks are capped: '- a' on 25,000 lines gives 1500 blocks and one paragraph with all the
    // rest, 1501 in total.
    expect(parseAiMarkdown(text).length).toBeLessThan(2000);
  },
);
