// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { resolveMenuPath } from '@/ai/answers/menuPaths';
import { helpTexts } from '@/local/ai/helpTexts';

const ways = helpTexts
  .flatMap(({ en, zh }) => [en.text, zh.text])
  .flatMap((text) => text.match(/(?<=\*\*)[^*]* → [^*]*(?=\*\*)/g) ?? []);

it.each([...new Set(ways)])('the way "%s" that the help names leads to a page', (way) => {
  expect(resolveMenuPath(way)).toBeDefined();
});
