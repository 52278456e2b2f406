/*
 * Plays wallets against the session code to check connecting, paying, ending and giving up. The
 * platform's wallet search and resuming are mocked: `device` decides what they find, and `purse`
 * makes a session whose account, answers and end a test can steer. The session module keeps its
 * connected wallet from one test to the next, so every test begins with a disconnect. Several
 * tests hold a promise open and settle it by hand, because the order of giving up and answering is
 * what they check.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { queryClient } from '@/foundation/query/queryClient';
import type { SessionWallet, WalletSession } from '@/platform/wallets/sessionWallets.types';
import { serializeTransaction } from '@/platform/wallets/evm';
import { isAskedElsewhere, sendWithWalletSession } from './signing/sendWithWalletSession';
import {
  cancelWalletConnection,
  connectedWallet,
  connectionStep,
  connectWallet,
  disconnectWallet,
} from './walletSession';

const OWN = `0x${'a1'.repeat(20)}`;
const OTHER = `0x${'b2'.repeat(20)}`;
const HASH = `0x${'cd'.repeat(32)}`;

/**
 * Vitest moves `vi.mock` above the imports, so what its factory uses has to be hoisted along with
 * it.
 */
const device = vi.hoisted(() => ({
  connect: vi.fn<SessionWallet['connect']>(),
  others: [] as SessionWallet[],
  kept: undefined as WalletSession | undefined,
}));
vi.mock('@/platform/wallets/sessionWallets', () => ({
  // Purse comes first. With no others it is the only wallet, and connecting skips the choice.
  findSessionWallets: async () => [
    { name: 'Purse', isRelayed: true, connect: device.connect },
    ...device.others,
  ],
  resumeSession: async () => device.kept,
}));

/** A wallet in which somebody has chosen an account. */
function purse(account: string, chainIds?: readonly number[]) {
  // Keeps the listener that the session code registers, so that `choose` can report accounts as a
  // wallet would. Called without any, it reports an empty list, which means that the wallet has
  // let the app go.
  let tell: ((accounts: readonly string[]) => void) | undefined;
  const session = {
    chainIds,
    request: vi.fn<WalletSession['request']>(async (method) =>
      method === 'eth_requestAccounts' ? [account] : method === 'eth_sendTransaction' ? HASH : null,
    ),
    onAccounts: (listener: typeof tell) => void (tell = listener),
    end: vi.fn(async () => {
      // An ended session must not be resumed, or the next look for a connected wallet would find
      // it again.
      device.kept = undefined;
    }),
  } satisfies WalletSession;
  return { ...session, choose: (...accounts: string[]) => tell?.(accounts) };
}

const payment = serializeTransaction({
  chainId: 31337,
  nonce: 0n,
  gas: 21_000n,
  to: OTHER,
  value: 1n,
  data: '0x',
  fee: { gasPrice: 1n },
});
const pay = () => sendWithWalletSession(payment, { expectedFrom: OWN }, true);

beforeEach(async () => {
  // Comes before `kept` is cleared: it ends whatever the last test left, connected or only kept.
  await disconnectWallet();
  device.kept = undefined;
  const chain = { chainId: '31337', chainName: 'Harbor', nativeSymbol: 'HBR', rpcUrls: [] };
  // With the network already in the cache, `ensureQueryData` answers without a request. Its id is
  // the one that `payment` names.
  queryClient.setQueryData(walletChainsQuery(true).queryKey, [chain] as never);
});

it('whoever has approved the wrong account is asked again at the next try', async () => {
  const wrong = purse(OTHER);
  // The second account is reached only if the first session was dropped; otherwise the next try
  // would find the wrong wallet still connected.
  device.connect.mockResolvedValueOnce(wrong).mockResolvedValueOnce(purse(OWN));
  await expect(pay()).rejects.toMatchObject({ reason: 'mismatchSession' });
  expect(wrong.end).toHaveBeenCalled();
  expect(await pay()).toEqual({ txHash: HASH });
});

it('follows what is chosen in the wallet, and its end', async () => {
  const wallet = purse(OTHER);
  device.connect.mockResolvedValueOnce(wallet);
  await connectWallet();
  // `walletAddress` is a getter over the latest account, so the connected wallet changes from
  // OTHER to OWN without connecting anew.
  wallet.choose(OWN);
  expect(await pay()).toEqual({ txHash: HASH });
  wallet.choose();
  expect(await connectedWallet()).toBeUndefined();
});

it('names the network that a wallet lacks, before it is asked to pay', async () => {
  const wallet = purse(OWN, [1]);
  device.connect.mockResolvedValueOnce(wallet);
  await expect(pay()).rejects.toMatchObject({ reason: 'chainNotConnected' });
  // The single request is the one for accounts while connecting, so no payment has reached the
  // wallet.
  expect(wallet.request).toHaveBeenCalledTimes(1);
});

it('a session that has outlived the app pays, and ends at sign-out', async () => {
  device.kept = purse(OWN);
  expect(await pay()).toEqual({ txHash: HASH });
  const left = purse(OWN);
  await disconnectWallet();
  // Set only after the first disconnect, because ending the paying session clears `kept`. The
  // second disconnect then has no connected wallet and must find this one by resuming.
  device.kept = left;
  await disconnectWallet();
  expect(left.end).toHaveBeenCalled();
});

it('asks which wallet, and shows its code until it connects or the user gives up', async () => {
  device.others = [{ connect: async () => purse(OTHER) }];
  // `beforeEach` doesn't reset `others`, so a test that adds wallets has to remove them itself,
  // even when it fails.
  onTestFinished(() => void (device.others = []));
  let scan = () => {};
  device.connect.mockImplementation((showCode) => {
    showCode({ text: 'wc:1' });
    return new Promise((resolve) => (scan = () => resolve(purse(OWN))));
  });
  const choose = async () => {
    // Two wallets make the choice appear; the first of them is Purse, whose `connect` shows the
    // code.
    await vi.waitFor(() => expect(connectionStep.get()).toHaveProperty('wallets.length', 2));
    const step = connectionStep.get();
    if (step && 'wallets' in step && step.wallets[0]) step.choose(step.wallets[0]);
    await vi.waitFor(() => expect(connectionStep.get()).toHaveProperty('code.text', 'wc:1'));
  };
  const left = connectWallet().catch((error: unknown) => error);
  await choose();
  cancelWalletConnection();
  expect(await left).toMatchObject({ reason: 'cancelled' });
  expect(connectionStep.get()).toBeNull();
  // The way to the wallet may open only now.
  expect(device.connect.mock.lastCall?.[1]()).toBe(false);

  const connecting = connectWallet();
  await choose();
  // Each call of `connect` replaces `scan`, so this settles the second attempt and not the one
  // that was left.
  scan();
  expect(await connecting).toMatchObject({ walletAddress: OWN });
  expect(connectionStep.get()).toBeNull();
});

it('offers no choice where a wallet shows the account that pays', async () => {
  const known = {
    name: 'Pouch',
    accounts: async () => [OTHER, OWN],
    connect: async () => purse(OWN),
  };
  // Purse shows no accounts and the next wallet only OTHER, so the search must go on to the third.
  // Nobody calls `choose` here: if a choice were offered, the payment would wait until the test
  // times out.
  device.others = [{ ...known, accounts: async () => [OTHER], connect: vi.fn() }, known];
  onTestFinished(() => void (device.others = []));
  expect(await pay()).toEqual({ txHash: HASH });
});

it('asks nobody to choose a wallet once its page was closed, also while the networks are read', async () => {
  // Calls made in earlier tests would otherwise count in the last expectation.
  device.connect.mockClear();
  const key = walletChainsQuery(true).queryKey;
  queryClient.removeQueries({ queryKey: key });
  let answer = (_chains: never[]) => {};
  const read = vi.spyOn(queryClient, 'ensureQueryData');
  // Holds `connectWallet` at reading the networks, before it has looked for wallets. Giving up at
  // this point can be noticed only by the check that follows the search.
  read.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const connecting = connectWallet().catch((error: unknown) => error);
  await vi.waitFor(() => expect(read).toHaveBeenCalled());
  cancelWalletConnection();
  answer([]);
  expect(await connecting).toMatchObject({ reason: 'cancelled' });
  expect(device.connect).not.toHaveBeenCalled();
});

it('asks no wallet to pay once the payment was left, and calls only a refusal one', async () => {
  const wallet = purse(OWN);
  device.connect.mockResolvedValueOnce(wallet);
  await connectWallet();
  const sends = (how: object) =>
    sendWithWalletSession(payment, { expectedFrom: OWN, ...how }, true);
  await expect(sends({ isWanted: () => false })).rejects.toMatchObject({ reason: 'cancelled' });
  expect(wallet.request).not.toHaveBeenCalledWith('eth_sendTransaction', expect.anything());
  const answers = async (said: unknown) => {
    // The connected wallet shares this mock function with `wallet`, so a new implementation also
    // reaches a session that is already in use.
    wallet.request.mockImplementation(async (method, _params, _chainId, onAsked) => {
      if (method !== 'eth_sendTransaction') return null;
      // Tells that the wallet has received the request. Without this call the failure came before
      // anybody could pay, which is why the last case is a plain `signFailed`.
      if (said) onAsked?.('1');
      throw said ?? new Error('No session');
    });
    return (await sends({}).catch((error: unknown) => error)) as object;
  };
  expect(await answers({ code: 4001 })).toMatchObject({ reason: 'signCancelled' });
  // The wallet was asked and gave no clear refusal, so the payment may still have been made.
  expect(await answers(new Error('Request expired'))).toMatchObject({ reason: 'resultUnknown' });
  expect(await answers(undefined)).toMatchObject({ reason: 'signFailed' });
});

it('tells the payer to look at another device as long as the wallet there is asked', async () => {
  let answer = (_hash: string) => {};
  const wallet = purse(OWN);
  // Taken before the mock is replaced, so that every method except the payment is answered as
  // before.
  const ask = wallet.request.getMockImplementation();
  wallet.request.mockImplementation(async (method, ...rest) =>
    method === 'eth_sendTransaction'
      ? new Promise((resolve) => (answer = resolve))
      : ask?.(method, ...rest),
  );
  device.connect.mockResolvedValueOnce({ ...wallet, isElsewhere: async () => true });
  const paying = pay();
  await vi.waitFor(() => expect(isAskedElsewhere.get()).toBe(true));
  answer(HASH);
  expect(await paying).toEqual({ txHash: HASH });
  expect(isAskedElsewhere.get()).toBe(false);
});

it('lets a wallet go that agrees after its user has given up', async () => {
  // Without this, the wait below could be satisfied by an earlier test's call, and giving up would
  // come before this wallet is asked.
  device.connect.mockClear();
  const late = purse(OWN);
  let agree = (_session: WalletSession) => {};
  device.connect.mockReturnValueOnce(new Promise((resolve) => (agree = resolve)));
  const connecting = connectWallet().catch((error: unknown) => error);
  await vi.waitFor(() => expect(device.connect).toHaveBeenCalled());
  cancelWalletConnection();
  expect(await connecting).toMatchObject({ reason: 'cancelled' });
  // The session arrives when nobody wants it any more: it has to be ended, and must not become the
  // connected wallet.
  agree(late);
  await vi.waitFor(() => expect(late.end).toHaveBeenCalled());
  expect(await connectedWallet()).toBeUndefined();
});
