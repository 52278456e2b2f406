import { expect, it } from 'vitest';
import { parseTokenTable } from './tokenTable';

it.each([
  [
    ['Token', 'Chain', 'Amount', 'Price (USD)'],
    [['ETH', 'Harbor', '2', '3000']],
    [['ETH · Harbor', '2 · 3000', '']],
  ],
  [['代币', '数量', '单价', '价值 USD'], [['', '2', '', '9']], [['—', '2', '9']]],
  [['Name', 'Token', 'Value'], [['Ada', '', '5']], [['Ada', '', '5']]],
  [['Token', 'Price'], [['ETH', '1']], undefined],
  [['Name', 'Age'], [['Ada', '7']], undefined],
])('%j', (headers, rows, expected) => {
  const shown = parseTokenTable(headers, rows)?.map(({ title, about, value }) => [
    title,
    about,
    value,
  ]);
  expect(shown).toEqual(expected);
});
