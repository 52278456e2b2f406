import { QueryClient } from '@tanstack/react-query';
import { beforeEach, expect, it, vi } from 'vitest';
import { walletChainsQuery, type WalletChain } from '@/foundation/api/wallet/chains';
import {
  walletTransactionsQuery,
  type WalletTransaction,
} from '@/foundation/api/wallet/transactions';
import { walletsOfQuery } from '@/wallet/core/walletsOf';
import { transferMessageID, type TokenTransferPayload } from './tokenTransferPayload';
import { transferStateQuery } from './transferStateQuery';

const [MAYA, LEO, TOM] = ['a1', 'b2', 'c3'].map((two) => `0x${two.repeat(20)}`) as [
  string,
  string,
  string,
];
const hashOf = (digit: number) => `0x${String(digit).repeat(64)}`;
/** In seconds. */
const SENT = Math.floor(Date.now() / 1000) - 7200;

/** What the chain has, by hash: the same money each time. */
let made: string[] = [];
let client: QueryClient;

const payment = { fromAddress: MAYA, toAddress: LEO, amount: '1.50', status: 'success' };
const history = (...items: Partial<WalletTransaction>[]) => {
  const past = walletTransactionsQuery({ from: LEO, chainId: '7', tokenAddress: 'native' });
  const txTime = new Date((SENT + 300) * 1000).toISOString();
  const pages = [{ items: items.map((one) => ({ ...payment, txTime, ...one })), next: undefined }];
  client.setQueryData(past.queryKey, { pages, pageParams: [''] } as never);
  made = items.flatMap(({ txHash }) => txHash ?? []);
};

beforeEach(() => {
  client = new QueryClient();
  const chain = { chainId: '7', nativeSymbol: 'HBR', rpcUrls: ['https://a.test'] } as WalletChain;
  client.setQueryData(walletChainsQuery(true).queryKey, [chain]);
  client.setQueryDefaults(['walletsOf'], { staleTime: Infinity });
  client.setQueryData(walletsOfQuery('maya').queryKey, [MAYA]);
  client.setQueryData(walletsOfQuery('leo').queryKey, [TOM, LEO]);
  const none = walletTransactionsQuery({ from: TOM, chainId: '7', tokenAddress: 'native' });
  client.setQueryData(none.queryKey, { pages: [{ items: [], next: undefined }], pageParams: [''] });
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    const { method, params } = JSON.parse(body) as { method: string; params: [string] };
    if (!made.includes(params[0])) return Response.json({ result: null });
    const transaction = { from: MAYA, to: LEO, value: `0x${(15n * 10n ** 17n).toString(16)}` };
    const receipt = { status: '0x1', logs: [] };
    return Response.json({ result: method.endsWith('Receipt') ? receipt : transaction });
  });
});

const stateOf = (txHash: string) => {
  const card = { txHash, chainId: '7', amount: '1.5', symbol: 'HBR' } as TokenTransferPayload;
  const message = { ID: transferMessageID('maya', txHash), from: 'maya', to: 'leo', time: SENT };
  return client.fetchQuery({ ...transferStateQuery(card, message), staleTime: 0 });
};

it.each<[string, Partial<WalletTransaction>, string]>([
  ['the same money, later', {}, 'confirmed'],
  ['less money', { amount: '1.4' }, 'unpaid'],
  ['money of somebody else', { fromAddress: TOM }, 'unpaid'],
  ['money from before', { txTime: new Date((SENT - 3600) * 1000).toISOString() }, 'unpaid'],
])('a card whose payment was never made, and %s: %s', async (_what, found, state) => {
  history({ txHash: hashOf(2), ...found });
  expect(await stateOf(hashOf(1))).toBe(state);
});

it('one payment proves one card, its own before any other', async () => {
  history({ txHash: hashOf(5) });
  expect([await stateOf(hashOf(3)), await stateOf(hashOf(4))]).toEqual(['confirmed', 'unpaid']);
  expect(await stateOf(hashOf(5))).toBe('confirmed');
  expect(await stateOf(hashOf(3))).toBe('unpaid');
});
