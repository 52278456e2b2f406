import { expect, it } from 'vitest';
import { buildTransferTx } from './buildTransferTx';

const FROM = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const TOKEN = '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359';

it.each([
  ['the empty address', `0x${'0'.repeat(40)}`],
  ['the contract of the token itself', TOKEN.toLowerCase()],
  ['an address with a mistyped letter', '0xdbF03B407c01E7cD3CBea99509d93f8DDDC8C6FA'],
])('pays nothing to %s', async (_whom, to) => {
  const payment = { chainId: '1', from: FROM, to, tokenAddress: TOKEN, amount: '1', decimals: 6 };
  const built = buildTransferTx({ ...payment, rpcUrls: [] });
  await expect(built).rejects.toMatchObject({ reason: 'invalidAddress' });
});
