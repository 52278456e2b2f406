import { expect, test } from 'vitest';
import {
  normalizeLinkInput,
  GROUP_ANNOUNCEMENT_MAX_LENGTH,
  truncateAnnouncementText,
  appendLine,
} from './announcementText';

test.each([
  ['', '- '],
  ['Bring water', 'Bring water\n- '],
  ['Bring water\n', 'Bring water\n- '],
])('a list begins on its own line after %j', (text, expected) => {
  expect(appendLine(text, '- ')).toBe(expected);
});

test('the longest notice keeps its last emoji whole', () => {
  const full = '🥾'.repeat(GROUP_ANNOUNCEMENT_MAX_LENGTH);
  expect(truncateAnnouncementText(`${full}🥾`)).toBe(full);
  expect(truncateAnnouncementText(full)).toBe(full);
});

test.each([
  ['HTTPS://vorna.test', 'HTTPS://vorna.test'],
  [' //vorna.test/a ', 'https://vorna.test/a'],
  [' / ', undefined],
])('%j typed as a link is %j', (typed, expected) => {
  expect(normalizeLinkInput(typed)).toBe(expected);
});
