import { expect, it } from 'vitest';
import { withOwnKeys, type WalletTransaction } from '@/foundation/api/wallet/transactions';
import { signedAmount } from './transactionView';

const nft: WalletTransaction = {
  key: 'a',
  chainId: '5',
  txHash: '0x1',
  fromAddress: '0xaa',
  toAddress: '0xbb',
  amount: '1',
  symbol: 'NFT',
  status: 'success',
  txTime: '',
  explorerUrl: null,
  otherUserId: null,
  purpose: undefined,
};

it('shows everything that one transaction has moved', () => {
  const keys = withOwnKeys([nft, nft, { ...nft, key: 'b' }, nft]).map(({ key }) => key);
  expect(new Set(keys).size).toBe(4);
});

it.each([
  ['1234567.0012500', 'HBR', '+1,234,567.0012500 HBR'],
  ['123.50', 'HBR', '+123.50 HBR'],
  ['', 'HBR', 'HBR'],
  ['', '', '—'],
])('shows %j of %j as %s', (amount, symbol, shown) => {
  expect(signedAmount({ ...nft, amount, symbol }, 'in')).toBe(shown);
});
