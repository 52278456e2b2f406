import { expect, it } from 'vitest';
import { decideLegalNavigation, translateLegalPage } from './legalPages';

const https = 'https://vorna.example/terms';
const http = 'http://vorna.example/terms';

it.each([
  [https, 'about:blank', 'load'],
  [https, 'https://vorna.example/privacy/', 'load'],
  [https, 'https://vorna.example:8080/en/rules?x=1#y', 'load'],
  [http, 'http://vorna.example/rules', 'load'],
  [https, ' HTTP://vorna.example/rules', 'https://vorna.example/rules'],
  [https, 'https://vorna.example/', 'handOver'],
  [https, 'https://vorna.example/terms/more', 'handOver'],
  [https, 'https://other.example/terms', 'handOver'],
  [https, 'wc:abc', 'handOver'],
  [https, 'mailto:help@vorna.example', 'ignore'],
  [https, 'no address', 'ignore'],
])('on %s a link to %s: %s', (base, target, outcome) => {
  const decision = decideLegalNavigation(base, target);
  expect(decision.kind === 'loadInstead' ? decision.url : decision.kind).toBe(outcome);
});

it.each([
  ['https://vorna.example/en/terms', 'zh', 'https://vorna.example/terms'],
  ['http://localhost:4602/report-process', 'en', 'http://localhost:4602/en/report-process'],
  ['https://vorna.example/en/news', 'zh', undefined],
] as const)('%s in the language %s is %s', (url, locale, translated) =>
  expect(translateLegalPage(url, locale)?.url).toBe(translated),
);
