import { expect, it } from 'vitest';
import { tokenBalance, type TokenBalanceRow } from '@/foundation/api/wallet/tokens';
import { receiveTokenOf, totalOf } from './walletTotals';

const rows = (...tokens: [symbol: string, balance: string, valueUsd?: string][]) =>
  tokens.map(([symbol, balance, valueUsd]): TokenBalanceRow => ({
    ...tokenBalance.parse({ chainId: '5', symbol, balance, valueUsd }),
    chainLabel: 'Harbor',
    walletAddress: '0xabc',
    explorerUrl: null,
  }));

it.each([
  ['one token: its amount', rows(['ETH', '1.5', '3000']), '1.50 ETH', { worth: '$3.00K' }],
  ['one without a price', rows(['ODD', '2']), '2.00 ODD', undefined],
  [
    'several: their worth',
    rows(['A', '1', '6324.2'], ['B', '1', '0.3'], ['C', '1', 'soon']),
    '$6.32K',
    'sum',
  ],
  ['several that are worth nothing', rows(['A', '1'], ['B', '0', '0']), '0', undefined],
  ['none', [], '0', undefined],
])('%s', (_what, tokens, large, small) => {
  expect(totalOf(tokens)).toEqual(small ? { large, small } : { large });
});

it.each([
  ['the most valuable that is held', rows(['A', '0', '9'], ['B', '1', '2'], ['C', '1', '5']), 'C'],
  ['the most valuable when none is', rows(['A', '0', '1'], ['B', '0', '2'], ['C', '0', '2']), 'B'],
  ['nothing without tokens', [], undefined],
])('is paid in %s', (_what, tokens, symbol) => {
  expect(receiveTokenOf(tokens)?.symbol).toBe(symbol);
});
