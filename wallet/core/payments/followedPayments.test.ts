import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { walletTokensKey } from '@/foundation/api/wallet/balances';
import { walletChainsQuery, type WalletChain } from '@/foundation/api/wallet/chains';
import { queryClient } from '@/foundation/query/queryClient';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { serializeTransaction } from '@/platform/wallets/evm';
import { nextNonce } from '@/wallet/core/chain/sentNonces';
import { checkFollowedPayments, followPayment, onReplaced } from './followedPayments';
import { noteDoubted, noteSent, noteTold, unseenPayments } from './sentPayments';

const [MAYA, LEO] = [`0x${'a1'.repeat(20)}`, `0x${'b2'.repeat(20)}`];
const hex = (value: number | bigint) => `0x${value.toString(16)}`;
const hashOf = (name: string) => `0x${name.repeat(32)}`;

const asked = { chainId: 7, nonce: 5n, gas: 21_000n, to: LEO, value: 9n, data: '0x' } as const;
const sent = {
  from: MAYA,
  chainId: '7',
  txHash: hashOf('aa'),
  rawTx: serializeTransaction({ ...asked, fee: { gasPrice: 1n } }),
  amount: '9 HBR',
  kind: 'gift',
  payment: { state: 'a' },
};
const made = (nonce: number, hash: string, other = {}) => {
  const payment = { from: MAYA, to: LEO, value: hex(9), input: '0x', ...other };
  return { ...payment, nonce: hex(nonce), hash: hashOf(hash) };
};
type Made = ReturnType<typeof made>;
const toHerself = { to: MAYA, value: hex(0) };

/** A node that has these blocks on top of eighty in which Maya has paid five times, and these payments in none yet. */
function serve(newest: Made[][], waiting: Made[] = []) {
  const blocks: Made[][] = [...Array<Made[]>(80).fill([]), ...newest];
  const find = (hash: string) => [...blocks.flat(), ...waiting].find((one) => one.hash === hash);
  const answers: Record<string, (of: string, block: string) => unknown> = {
    eth_blockNumber: () => hex(blocks.length - 1),
    eth_getBlockByNumber: (at) => ({ transactions: blocks[Number(at)] }),
    eth_getTransactionByHash: (hash) => find(hash) ?? null,
    eth_getTransactionReceipt: (hash) =>
      blocks.flat().some((one) => one.hash === hash) ? { status: '0x1', logs: [] } : null,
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

function signIn(userId: string) {
  setAuth({
    user: { id: userId, wallets: [] },
    im: { sdkAppId: 1, userId, userSig: 's' },
    accessToken: userId,
  } as unknown as AuthData);
  const chain = { chainId: '7', rpcUrls: ['https://a.test'] } as WalletChain;
  queryClient.setQueryData(walletChainsQuery(true).queryKey, [chain]);
}

/** Modules that are loaded on demand come in real time. */
async function pass(seconds: number) {
  for (let second = 0; second < seconds; second += 1) {
    await vi.advanceTimersByTimeAsync(1000);
    await new Promise((resolve) => setImmediate(resolve));
  }
}

const heard: unknown[] = [];
onReplaced('gift', {
  adopt: async (_payment, { txHash }) => void heard.push(txHash),
  drop: async (_payment, isCancelled) => void heard.push(isCancelled ? 'cancelled' : 'overtaken'),
});

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  localStorage.clear();
  heard.length = 0;
  signIn('maya');
  serve([], [made(5, 'aa')]);
  await followPayment(sent);
  await pass(20);
});
afterEach(() => {
  setAuth(null);
  vi.useRealTimers();
});

it.each<[string, Made[][], unknown[]]>([
  ['nothing else', [[], []], []],
  ['the payment itself', [[made(5, 'aa')]], []],
  ['the same again', [[], [made(5, 'bb')], [], []], [hashOf('bb')]],
  ['the same again, marked', [[made(5, 'bb', { input: '0x6f6b78' })]], [hashOf('bb')]],
  ['something else', [[made(5, 'cc', { to: LEO, value: '0x3' })]], ['overtaken']],
  ['nothing to itself', [[made(5, 'cc', toHerself)], [], []], ['cancelled']],
  ['a call to itself', [[made(5, 'cc', { ...toHerself, input: '0x34fcd5be' })]], []],
  // Paid once more after it was cancelled: that is another payment.
  ['nothing, then the same', [[made(5, 'cc', toHerself)], [made(6, 'dd')]], ['cancelled']],
  ['the same, then the same', [[made(5, 'bb'), made(6, 'dd')]], [hashOf('bb')]],
])('after a payment its wallet has sent %s', async (_what, blocks, outcome) => {
  serve(blocks);
  await pass(90);
  expect(heard).toEqual(outcome);
});

it('the balances are read again once the chain has the payment', async () => {
  queryClient.setQueryData(walletTokensKey, []);
  await pass(30);
  const isOld = () => queryClient.getQueryState(walletTokensKey)?.isInvalidated;
  expect(isOld()).toBe(false);
  serve([[made(5, 'aa')]]);
  await pass(30);
  expect(isOld()).toBe(true);
});

it('the next payment leaves a waiting one its nonce, though a node may not count it', async () => {
  await pass(90);
  await checkFollowedPayments('7');
  expect(nextNonce(7, MAYA, 5n)).toBe(6n);
});

it('the next payment keeps to the wallet’s own count where a service has sent the one before', async () => {
  serve([], [made(900, 'ee', { from: LEO })]);
  await followPayment({ ...sent, txHash: hashOf('ee') });
  await pass(20);
  expect(nextNonce(7, MAYA, 6n)).toBe(6n);
});

it('the next payment takes the nonce of a lost one, or it would wait behind the gap with the later ones', async () => {
  serve([], [made(6, 'bb')]);
  await followPayment({ ...sent, txHash: hashOf('bb') });
  await pass(180);
  expect(nextNonce(7, MAYA, 5n)).toBe(5n);
});

it('whoever pays again is told once of a payment that is missing', async () => {
  serve([]);
  await pass(90);
  const { missing, onRead } = await checkFollowedPayments('7');
  expect(missing).toEqual(['9 HBR']);
  await onRead();
  expect(await checkFollowedPayments('7')).toMatchObject({ hasArrived: false, missing: [] });
  // The next node knows it, and the one after that doesn't.
  serve([], [made(5, 'aa')]);
  await checkFollowedPayments('7');
  noteTold(await unseenPayments(), 'sent');
  serve([]);
  expect(await checkFollowedPayments('7')).toMatchObject({ hasArrived: false, missing: [] });
});

it.each([2, 30])(
  'who has read that a payment is missing reads of its arrival, %i hours later',
  async (hours) => {
    serve([]);
    await pass(90);
    await (await checkFollowedPayments('7')).onRead();
    await pass(1);
    // A node knows it again, and the app is closed.
    serve([], [made(5, 'aa')]);
    await checkFollowedPayments('7');
    serve([[made(5, 'aa')]]);
    vi.setSystemTime(Date.now() + hours * 3_600_000);
    vi.stubGlobal('alert', vi.fn());
    expect(await checkFollowedPayments('7')).toMatchObject({ hasArrived: true });
  },
);

it('whoever pays again doesn’t wait long for a wallet’s history that hangs', async () => {
  serve([]);
  const ask = globalThis.fetch;
  vi.stubGlobal('fetch', (url: string, call: RequestInit) =>
    url.includes('/transactions') ? new Promise(() => undefined) : ask(url, call),
  );
  await followPayment({ ...sent, txHash: hashOf('ee') });
  await pass(90);
  const looked = vi.fn();
  void checkFollowedPayments('7').then(looked);
  await pass(6);
  expect(looked).toHaveBeenCalled();
});

it('a payment that its wallet has sent anew is found in a history that comes slowly', async () => {
  serve([[made(5, 'aa'), made(6, 'bb')]]);
  const ask = globalThis.fetch;
  const items = [{ chainId: '7', txHash: hashOf('bb'), fromAddress: MAYA, toAddress: LEO }];
  vi.stubGlobal('fetch', async (url: string, call: RequestInit) => {
    if (!url.includes('/transactions')) return ask(url, call);
    await new Promise((resolve) => setTimeout(resolve, 7000));
    return Response.json({ items });
  });
  await followPayment({ ...sent, txHash: hashOf('ee') });
  await pass(180);
  expect(heard).toContain(hashOf('bb'));
});

it('who has read in an earlier version that a payment is missing reads that it has arrived', async () => {
  const place = 'vorna_followed_payments:maya';
  const { payments } = JSON.parse(localStorage.getItem(place) ?? '') as { payments: object[] };
  const stored = payments.map((one) => ({ ...one, isMissed: true, isTold: true }));
  localStorage.setItem(place, JSON.stringify({ payments: stored }));
  serve([[made(5, 'aa')]]);
  vi.setSystemTime(Date.now() + 61_000);
  vi.stubGlobal('alert', vi.fn());
  expect(await checkFollowedPayments('7')).toMatchObject({ hasArrived: true });
  expect(alert).toHaveBeenCalledOnce();
});

it('a doubted payment counts as sent only while a node knows it', async () => {
  noteSent({ state: 'a', from: MAYA, amount: '9 HBR' });
  noteDoubted(['a']);
  serve([]);
  await pass(90);
  expect(await unseenPayments()).toEqual([]);
  serve([], [made(5, 'aa')]);
  await checkFollowedPayments('7');
  expect(await unseenPayments()).toMatchObject([{ amount: '9 HBR' }]);
});

it('nobody takes over the payment of whoever was signed in before', async () => {
  serve([[made(5, 'bb')]]);
  const answer = globalThis.fetch;
  vi.stubGlobal('fetch', async (url: string, request: RequestInit) => {
    if (String(request.body).includes('eth_getBlockByNumber')) signIn('leo');
    return answer(url, request);
  });
  await pass(90);
  expect(heard).toEqual([]);
});
