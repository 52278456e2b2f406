import { expect, it, vi } from 'vitest';
import { relayWallets } from './relayWallets';
import { OTHER_DEVICE } from './sessionWallets.types';

const client = vi.hoisted(() => ({
  client: { core: { verify: { register: async () => '' } } },
  connect: vi.fn(),
}));
vi.mock('./relayClient', () => ({
  loadRelayClient: async () => ({ init: async () => client }),
  ownSite: (site: string) => site,
}));
vi.mock('@/platform/config/nativeConfig', () => ({
  readNativeConfig: () => ({ WALLET_RELAY_PROJECT: 'a project' }),
}));

it('asks no wallet that was given up while the relay’s client was loading', async () => {
  const [wallet] = relayWallets({ walletId: OTHER_DEVICE, webBase: '', chainIds: [] });
  await expect(wallet?.connect(vi.fn(), () => false)).rejects.toThrow('Given up');
  expect(client.connect).not.toHaveBeenCalled();
});
