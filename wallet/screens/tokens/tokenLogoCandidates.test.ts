import { expect, it } from 'vitest';
import { tokenLogoCandidates } from './tokenLogoCandidates';

const hosts = ['cdn.example', 'one.example', 'two.example'];
const found = (chainId: string, logoUrl?: string) =>
  tokenLogoCandidates({ chainId, tokenAddress: 'native', logoUrl }, hosts).map(
    ({ uri, headers }) => `${uri.split('/').slice(2, 3)[0]}${headers ? ' as a browser' : ''}`,
  );

it.each([
  ['nowhere', '5', undefined, []],
  ['at the public collection', '1', undefined, ['raw.githubusercontent.com']],
  [
    'where the server says, else at a mirror',
    '1',
    'https://cdn.example/a.png',
    ['cdn.example', 'cdn.example as a browser', 'one.example'],
  ],
  [
    'at the main host when a mirror is named',
    '5',
    '//one.example/a.png',
    ['one.example', 'one.example as a browser', 'cdn.example'],
  ],
  ['never at what is no web page', '5', 'file:///a.png', []],
])('a logo is looked for %s', (_where, chainId, logoUrl, expected) => {
  expect(found(chainId, logoUrl)).toEqual(expected);
});
