/*
 * Runs the real `relayWallets` against one fake provider, with the client's loader and the build's
 * config mocked. The module keeps its provider and newest code from test to test, and the fake's
 * session stays too, so order matters: the first two tests need a provider without a session,
 * which the last one then sets.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { relayWallets } from './relayWallets';
import { OTHER_DEVICE } from './sessionWallets.types';

/**
 * Hoisted because `vi.mock` moves above the imports, and its factory needs this object.
 */
const provider = vi.hoisted(() => {
  const client = {
    core: { verify: { register: async () => '' }, storage: { removeItem: async () => {} } },
    session: { delete: vi.fn() },
  };
  const [on, once, removeListener] = [vi.fn(), vi.fn(), vi.fn()];
  const [connect, disconnect] = [vi.fn(), vi.fn()];
  return { client, on, once, removeListener, connect, disconnect, session: undefined as unknown };
});
vi.mock('./relayClient', () => ({
  loadRelayClient: async () => ({ init: async () => provider }),
  ownSite: (site: string) => site,
  mayHaveWalletApps: () => false,
}));
vi.mock('@/platform/config/nativeConfig', () => ({
  // Read once, as `relayWallets` loads; without an id it would offer no wallet.
  readNativeConfig: () => ({ WALLET_RELAY_PROJECT: 'a project' }),
}));

/**
 * `OTHER_DEVICE` filters out the named apps, so the first entry is the wallet that only shows a
 * code.
 */
const connect = (isWanted: boolean) =>
  relayWallets({ walletId: OTHER_DEVICE, webBase: '', chainIds: [] })[0]?.connect(
    vi.fn(),
    () => isWanted,
  );

it('asks no wallet that was given up while the relay’s client was loading', async () => {
  await expect(connect(false)).rejects.toThrow('Given up');
  expect(provider.connect).not.toHaveBeenCalled();
});

it('says within half a minute that there is no way to the relay, and shows no code of that try later', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let fail = (_error: Error) => {};
  // The fake `once` never delivers a code, so this try stays open until `fail` is called, well
  // after its 20 seconds have run out.
  provider.connect.mockReturnValueOnce(new Promise((_resolve, reject) => (fail = reject)));
  const failed = expect(connect(true)).rejects.toThrow('no answer');
  await vi.advanceTimersByTimeAsync(30_000);
  await failed;
  const next = expect(connect(true)).rejects.toThrow('no account');
  await vi.advanceTimersByTimeAsync(1000);
  // The second try still waits for the first one's code; only the failure below lets it ask.
  expect(provider.connect).toHaveBeenCalledOnce();
  fail(new Error('Failed to publish'));
  await next;
  expect(provider.connect).toHaveBeenCalledTimes(2);
});

it('leaves no session to the next user where the wallet can’t be told of its end', async () => {
  const namespaces = { eip155: { accounts: ['eip155:1:0xab'] } };
  // Set beforehand, as the fake `connect` makes no session; the account reads as chain 1, address
  // 0xab.
  provider.session = { topic: 'a topic', namespaces, peer: { metadata: {} } };
  const session = await connect(true);
  provider.disconnect.mockRejectedValue(new Error('No network'));
  await session?.end();
  expect(provider.session).toBeUndefined();
  expect(provider.client.session.delete).toHaveBeenCalledWith('a topic', expect.anything());
});
