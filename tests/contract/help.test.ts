// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { pageOnWay } from '@/ai/answers/ways';
import { routes, type RouteName } from '@/foundation/navigation/routes';
import { setBuiltPages } from '@/foundation/navigation/builtPages';
import { helpTexts } from '@/local/ai/helpTexts';

setBuiltPages(Object.keys(routes) as RouteName[]);

const ways = helpTexts
  .flatMap(({ en, zh }) => [en.text, zh.text])
  .flatMap((text) => text.match(/(?<=\*\*)[^*]* → [^*]*(?=\*\*)/g) ?? []);

it.each([...new Set(ways)])('the way "%s" that the help names leads to a page', (way) => {
  expect(pageOnWay(way)).toBeDefined();
});
