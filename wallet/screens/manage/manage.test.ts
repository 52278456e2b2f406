import { expect, it } from 'vitest';
import { tokenBalance } from '@/foundation/api/wallet/tokens';
import { EMPTY_IMPORT, readImportForm } from './importForm';
import { mergeManageListItems } from './managedTokens';

const USDT = '0xdAC17F958D2ee523a2206206994597C13D831ec7';

it.each([
  ['the coin of a network', {}, { tokenAddress: 'native', name: 'ETH', decimals: '18' }],
  [
    'a contract, whose decimals nobody guesses',
    { tokenAddress: ` ${USDT} `, name: 'Tether' },
    { tokenAddress: USDT, name: 'Tether', decimals: undefined },
  ],
  ['nothing without a symbol', { symbol: ' ' }, null],
  ['no hexadecimal network', { chainId: '0x38' }, null],
  ['no shortened address', { tokenAddress: USDT.slice(0, -1) }, null],
  ['no other kind of link', { rpcUrl: 'ftp://node.example' }, null],
])('imports %s', (_what, change, expected) => {
  const found = readImportForm({ ...EMPTY_IMPORT, chainId: ' 56 ', symbol: ' ETH ', ...change });
  if (expected) expect(found).toMatchObject({ chainId: '56', symbol: 'ETH', ...expected });
  else expect(found).toBeNull();
});

const managed = (tokenAddress: string, balance?: string) =>
  tokenBalance.parse({ chainId: '1', tokenAddress, balance, symbol: tokenAddress.slice(0, 4) });

it('lists each token once, in its place, with what is known of it', () => {
  const other = `0x${'1'.repeat(40)}`;
  const items = mergeManageListItems(
    [managed(USDT, '5'), managed('native', '1')],
    [managed(other), managed(USDT.toLowerCase())],
  );
  expect(items.map(({ balance, isVisible }) => [balance, isVisible])).toEqual([
    ['5', false],
    ['1', true],
    ['0', false],
  ]);
});
