import { expect, test } from 'vitest';
import { linkFrom, LONGEST_ANNOUNCEMENT, withinLength, withNewLine } from './announcementText';

test.each([
  ['', '- '],
  ['Bring water', 'Bring water\n- '],
  ['Bring water\n', 'Bring water\n- '],
])('a list begins on its own line after %j', (text, expected) => {
  expect(withNewLine(text, '- ')).toBe(expected);
});

test('the longest notice keeps its last emoji whole', () => {
  const full = '🥾'.repeat(LONGEST_ANNOUNCEMENT);
  expect(withinLength(`${full}🥾`)).toBe(full);
  expect(withinLength(full)).toBe(full);
});

test.each([
  ['HTTPS://vorna.test', 'HTTPS://vorna.test'],
  [' //vorna.test/a ', 'https://vorna.test/a'],
  [' / ', undefined],
])('%j typed as a link is %j', (typed, expected) => {
  expect(linkFrom(typed)).toBe(expected);
});
