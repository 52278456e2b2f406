import { expect, it } from 'vitest';
import { isCheapToParse, withoutBidiOverrides } from './json';

it.each([
  [
    'a long text about lists',
    JSON.stringify({ text: '[1, 2], {"a": "\\"}, '.repeat(100_000) }),
    true,
  ],
  [
    'a history of ordinary messages',
    JSON.stringify(Array(300).fill({ ID: 'a', payload: { text: 'b' } })),
    true,
  ],
  ['lists within lists', '['.repeat(100), false],
  ['lists behind a text that ends in a backslash', `["\\\\",${'['.repeat(100)}`, false],
  ['a million tiny things', `[${'{},'.repeat(1_000_000)}1]`, false],
])('%s (quick to read: %3$s)', (_what, text, isQuick) => {
  expect(isCheapToParse(text)).toBe(isQuick);
});

it('lets no name turn around what stands behind it, however it is written', () => {
  const sent = String.raw`{"name":"\u202EanroV\\\u202e \\u202e ${'\u202E'}"}`;
  const { name } = JSON.parse(withoutBidiOverrides(sent)) as { name: string };
  expect(name.replaceAll('\u202C', '')).toBe(String.raw`anroV\ \u202e `);
  const twice = [String.raw`"\u20${'\u202E'}2e"`, String.raw`"\u20\u202e2e"`];
  for (const one of twice) expect(() => JSON.parse(withoutBidiOverrides(one)) as unknown).toThrow();
});
