import { expect, it } from 'vitest';
import { textPieces } from './textPieces';

const links = (text: string) => textPieces(text).flatMap(({ url }) => url ?? []);

it.each([
  ['Look: https://a.example/b?c=1#d.', ['https://a.example/b?c=1#d']],
  ['看 https://a.example/b，很好', ['https://a.example/b']],
  ['(see www.a.example)', ['https://www.a.example']],
  ['https://a.example/wiki/Roof_(house)', ['https://a.example/wiki/Roof_(house)']],
  ['HTTP://A.example, https://b.example!', ['HTTP://A.example', 'https://b.example']],
  ['javascript:alert(1) vorna://auth file:///etc a.example', []],
  ['https://', []],
  ['mailwww.a.example', []],
])('"%s" holds the links %j', (text, urls) => {
  expect(links(text)).toEqual(urls);
  expect(
    textPieces(text)
      .map((piece) => piece.text)
      .join(''),
  ).toBe(text);
});

it('leads to an address that ends in thousands of full stops and brackets', () => {
  expect(links(`https://a.example${').'.repeat(9000)}`)).toEqual(['https://a.example']);
});
