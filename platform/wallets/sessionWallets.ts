import { openLink } from '@/platform/device/openLink';
import type { FindSessionWallets, SessionWallet, WalletSession } from './sessionWallets.types';

/** Names this app to the public relay over which phones and wallets talk. A build without one has no sessions. */
const PROJECT = process.env.EXPO_PUBLIC_WALLET_RELAY_PROJECT;

const METHODS = [
  'eth_requestAccounts',
  'personal_sign',
  'eth_sendTransaction',
  'wallet_switchEthereumChain',
  'wallet_addEthereumChain',
];

/** Those that people pay on; a wallet takes the ones that it knows. */
const CHAINS = [1, 56, 137, 8453, 42161, 10, 97].map((id) => `eip155:${id}`);

/** Wallets that are opened by a link of their own; any other app takes the common one. */
const OWN_LINKS: Record<string, string> = {
  '8a0ee50d1f22f6651afcae7eb4253e52a3310b90af5daef78a8c4929a9bb99d4':
    'bnc://app.binance.com/cedefi/wc?uri=',
};

/** Made at first use: from then on it talks with its relay. */
async function openProvider(site: string) {
  // First: it gives the phone's engine what the provider expects of a browser.
  // @ts-expect-error It comes without types, and only its doing counts.
  await import('@walletconnect/react-native-compat');
  const { UniversalProvider } = await import('@walletconnect/universal-provider');
  return UniversalProvider.init({
    projectId: PROJECT,
    metadata: {
      name: 'Vorna',
      description: 'Vorna Mobile App',
      url: site,
      icons: [],
      redirect: { native: 'vorna://walletconnect' },
    },
  });
}
let provider: ReturnType<typeof openProvider> | undefined;

async function connect(site: string, walletId?: string): Promise<WalletSession> {
  provider ??= openProvider(site);
  provider.catch(() => (provider = undefined));
  const opened = await provider;
  const openWallet = (uri: string) => {
    const own = OWN_LINKS[walletId ?? ''];
    void openLink(own ? own + encodeURIComponent(uri) : uri);
  };
  opened.once('display_uri', openWallet);
  const session = await opened
    .connect({
      optionalNamespaces: {
        eip155: {
          methods: METHODS,
          chains: CHAINS,
          events: ['accountsChanged'],
        },
      },
    })
    .finally(() => opened.removeListener('display_uri', openWallet));
  // "eip155:56:0x…": the account stands behind its chain.
  const accounts = session?.namespaces.eip155?.accounts ?? [];
  const [, home = '1'] = accounts[0]?.split(':') ?? [];
  return {
    async request(method, params, chainId) {
      if (method === 'eth_requestAccounts') return accounts.map((one) => one.split(':')[2]);
      return opened.request({ method, params: [...params] }, `eip155:${chainId ?? home}`);
    },
    end: () => opened.disconnect(),
  };
}

export const findSessionWallets: FindSessionWallets = async ({ walletId, webBase }) => {
  if (!PROJECT) return [];
  const wallet: SessionWallet = {
    name: 'WalletConnect',
    connect: () => connect(webBase, walletId),
  };
  return [wallet];
};
