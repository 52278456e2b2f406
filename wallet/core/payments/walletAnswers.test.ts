/*
 * Runs searchWalletHistories on payments stored through `gifts`, with fetch replaced where a
 * history is read. Each test signs in, stores its payments, searches and signs out again. A
 * payment that is delivered leaves its chat in `reported`, which shows which of several equal ones
 * was chosen.
 */
import { expect, it, vi } from 'vitest';
import { walletChainsQuery, type WalletChain } from '@/foundation/api/wallet/chains';
import { queryClient } from '@/foundation/query/queryClient';
import { filledText } from '@/foundation/schemas/schemas';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { serializeTransaction } from '@/platform/wallets/evm';
import { createPayments, paymentWith } from './payments';
import type { Standing } from './standing';
import { searchWalletHistories } from './walletAnswers';

const [MAYA, LEO] = [`0x${'a1'.repeat(20)}`, `0x${'b2'.repeat(20)}`];
const txHash = `0x${'cd'.repeat(32)}`;

const reported: string[] = [];
const gifts = createPayments({
  record: 'vorna_transfers',
  item: paymentWith({ chainId: filledText, chat: filledText }),
  keyOf: ({ state = '' }) => state,
  send: async ({ chat }) => void reported.push(chat),
  onRefused: () => undefined,
  amountOf: () => '9 HBR',
  payeeOf: ({ chat }) => chat,
});

const signIn = () => {
  const im = { sdkAppId: 1, userId: 'maya', userSig: 's' };
  setAuth({ user: { id: 'maya', wallets: [] }, im, accessToken: 't' } as unknown as AuthData);
  const chain = { chainId: '7', rpcUrls: ['https://a.test'] } as WalletChain;
  queryClient.setQueryData(walletChainsQuery(true).queryKey, [chain]);
};
const payment = { chainId: 7, nonce: 5n, gas: 21_000n, to: LEO, value: 9n, data: '0x' } as const;
const rawTx = serializeTransaction({ ...payment, fee: { gasPrice: 1n } });

/** Notes equal payments whose wallet has not answered, the last of which is still wanted. */
async function noteUnanswered(...chats: string[]) {
  // For two chats, the first gets isLeft true and the second, one millisecond younger, isLeft
  // false. The search takes the youngest first, and a hash it has assigned is no longer open to
  // the older ones.
  for (const [at, chat] of chats.entries()) {
    const standing: Standing = { step: 'asked', others: [], isLeft: at < chats.length - 1 };
    const createdAt = Date.now() - 60_000 + at;
    await gifts.put({ state: chat, from: MAYA, chainId: '7', chat, rawTx, createdAt, standing });
  }
}

it('a payment that is found counts for the last of equal ones, not for one that was given up', async () => {
  signIn();
  // The history gives only hash and addresses; other requests get the transaction itself, with the
  // values of `payment` in hex: 0x9 for 9n, 0x5 for nonce 5n.
  vi.stubGlobal('fetch', async (url: string) =>
    url.includes('/transactions')
      ? Response.json({ code: 0, data: { items: [{ txHash, fromAddress: MAYA, toAddress: LEO }] } })
      : Response.json({ result: { from: MAYA, to: LEO, value: '0x9', input: '0x', nonce: '0x5' } }),
  );
  await noteUnanswered('given up', 'wanted');
  await searchWalletHistories();
  await vi.waitFor(() => expect(reported).toEqual(['wanted']));
  setAuth(null);
});

it('a payment that can’t be read keeps nobody from paying again', async () => {
  signIn();
  // A signed payment is asked for its hash before the search begins. When that fails for these
  // bytes, an empty hash stands in, so the search still resolves.
  const standing = { step: 'signed', signedTx: 'torn', wantedAt: Date.now() } as const;
  const torn = { state: 'torn', from: MAYA, chainId: '7', chat: 'torn', createdAt: Date.now() };
  await gifts.put({ ...torn, rawTx, standing });
  await expect(searchWalletHistories()).resolves.toBeDefined();
  setAuth(null);
});

it('a history that hangs takes its time once, however many payments it may show', async () => {
  signIn();
  await noteUnanswered('first', 'second', 'third');
  const ask = vi.fn(() => new Promise(() => undefined));
  vi.stubGlobal('fetch', ask);
  // Set before the search starts, so that its time limits run on the fake clock.
  vi.useFakeTimers();
  const end = vi.fn();
  void searchWalletHistories().then(end);
  await vi.waitFor(() => expect(ask).toHaveBeenCalled());
  // All three histories are read at once, so this single step has to end every wait; read in turn,
  // each wait would begin only after the one before.
  await vi.advanceTimersByTimeAsync(5000);
  // Clock and session are restored before the check, so a failure here doesn't leave them changed.
  vi.useRealTimers();
  setAuth(null);
  expect(end).toHaveBeenCalled();
});
