import { beforeEach, expect, it, vi } from 'vitest';
import { walletChainsQuery, type WalletChain } from '@/foundation/api/wallet/chains';
import { queryClient } from '@/foundation/query/queryClient';
import { serializeTransaction } from '@/platform/wallets/evm';
import { findSuccessor } from './findSuccessor';

const [MAYA, LEO] = [`0x${'a1'.repeat(20)}`, `0x${'b2'.repeat(20)}`];
const hex = (value: number | bigint) => `0x${value.toString(16)}`;
const hashOf = (name: string) => `0x${name.repeat(32)}`;

const asked = { chainId: 7, nonce: 5n, gas: 21_000n, to: LEO, value: 9n, data: '0x' } as const;
const sent = {
  from: MAYA,
  chainId: '7',
  txHash: hashOf('aa'),
  rawTx: serializeTransaction({ ...asked, fee: { gasPrice: 1n } }),
  nonce: 5,
};
const made = (nonce: number, hash: string, other = {}) => {
  const payment = { from: MAYA, to: LEO, value: hex(9), input: '0x', ...other };
  return { ...payment, nonce: hex(nonce), hash: hashOf(hash) };
};
type Made = ReturnType<typeof made>;
const toHerself = { to: MAYA, value: hex(0) };

/** A node that has these blocks on top of eighty in which Maya has paid five times. */
function serve(...newest: Made[][]) {
  const blocks: Made[][] = [...Array<Made[]>(80).fill([]), ...newest];
  const answers: Record<string, (of: string, block: string) => unknown> = {
    eth_blockNumber: () => hex(blocks.length - 1),
    eth_getBlockByNumber: (at) => ({ transactions: blocks[Number(at)] }),
    eth_getTransactionCount: (_of, at) => {
      const known = at === 'latest' ? blocks : blocks.slice(0, Number(at) + 1);
      return hex(5 + known.flat().length);
    },
  };
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    const { method, params } = JSON.parse(body) as { method: string; params: [string, string] };
    return Response.json({ result: answers[method]?.(...params) });
  });
}

beforeEach(() => {
  const chain = { chainId: '7', rpcUrls: ['https://a.test'] } as WalletChain;
  queryClient.setQueryData(walletChainsQuery(true).queryKey, [chain]);
});

it.each<[string, Made[][], unknown]>([
  ['nothing yet', [[], []], undefined],
  ['nothing, as it has just arrived', [[made(5, 'aa')]], undefined],
  ['the same again', [[], [made(5, 'bb')], [], []], { txHash: hashOf('bb') }],
  ['something else', [[made(5, 'cc', toHerself)], [], []], 'other'],
  // Paid once more after it was cancelled: that is another payment.
  ['something else, then the same', [[made(5, 'cc', toHerself)], [], [made(6, 'dd')]], 'other'],
  ['the same, then the same', [[made(5, 'bb'), made(6, 'dd')]], { txHash: hashOf('bb') }],
])('in place of a missing payment, its wallet has sent %s', async (_what, blocks, successor) => {
  serve(...blocks);
  expect(await findSuccessor(sent, [])).toEqual(successor);
});
