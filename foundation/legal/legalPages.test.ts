import { expect, it } from 'vitest';
import { isLegalPageNav, upgradeToHttps } from './legalPages';

const base = 'https://vorna.example/terms';

it.each([
  ['https://vorna.example/privacy/', true],
  ['http://vorna.example:8080/en/rules?x=1#y', true],
  ['https://vorna.example/', false],
  ['https://vorna.example/terms/more', false],
  ['https://other.example/terms', false],
  ['mailto:help@vorna.example', false],
  ['no address', false],
])('%s stays in the app: %s', (target, stays) => expect(isLegalPageNav(base, target)).toBe(stays));

it.each([
  [base, ' HTTP://vorna.example/rules', 'https://vorna.example/rules'],
  [base, 'https://vorna.example/rules', undefined],
  ['http://vorna.example/terms', 'http://vorna.example/rules', undefined],
])('a page at %s loads %s as %s', (from, target, loaded) =>
  expect(upgradeToHttps(from, target)).toBe(loaded),
);
