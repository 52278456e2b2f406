import { readNativeConfig } from '@/platform/config/nativeConfig';
import { openLink } from '@/platform/device/openLink';
import {
  NoWalletAppError,
  type FindSessionWallets,
  type LateAnswer,
  type ResumeSession,
  type SessionWalletSettings,
  type WalletSession,
} from './sessionWallets.types';

/**
 * The id of this app at the public relay that connects phones and wallets. A build without one has no wallet
 * sessions.
 */
const { WALLET_RELAY_PROJECT: projectId } = readNativeConfig();

const METHODS = [
  'eth_requestAccounts',
  'personal_sign',
  'eth_sendTransaction',
  'wallet_switchEthereumChain',
  'wallet_addEthereumChain',
];

/** Used at the sign-in: the networks of this build can only be read with a session. */
const USUAL_CHAINS = [1, 56, 137, 8453, 42161, 10, 97];

/** Wallets that are opened by a link of their own; any other app takes the common one. */
const KNOWN: Record<string, { name: string; link: string }> = {
  '8a0ee50d1f22f6651afcae7eb4253e52a3310b90af5daef78a8c4929a9bb99d4': {
    name: 'Binance Wallet',
    link: 'bnc://app.binance.com/cedefi',
  },
};
/** The key under which the provider stores the app that it opens for each request. */
const OPENED_WITH_REQUESTS = 'WALLETCONNECT_DEEPLINK_CHOICE';

/** Made at first use: from then on it talks with its relay. */
async function openProvider(projectId: string, site: string) {
  // Must be loaded first: it adds the browser functions that the provider expects.
  // @ts-expect-error It comes without types, and only its doing counts.
  await import('@walletconnect/react-native-compat');
  const { UniversalProvider } = await import('@walletconnect/universal-provider');
  return UniversalProvider.init({
    projectId,
    // No usage data for the relay's operator.
    telemetryEnabled: false,
    // Failures reach the caller; the provider would only log answers that nobody waits for: see `lateAnswer`.
    logger: 'fatal',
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
type Provider = Awaited<ReturnType<typeof openProvider>>;

function providerFor(site: string) {
  if (typeof projectId !== 'string') throw new Error('This build has no relay for wallets');
  provider ??= openProvider(projectId, site);
  provider.catch(() => (provider = undefined));
  return provider;
}

type RequestNote = Provider['client']['core']['history']['values'][number];

/** The provider gives each request an id, and stores it before it is sent. */
function hearRequest(opened: Provider, params: unknown[], onAsked: (request: string) => void) {
  const { history } = opened.client.core;
  const hear = ({ id, request }: RequestNote) => {
    if (request.params?.request?.params === params) onAsked(String(id));
  };
  history.on('history_created', hear);
  return () => void history.off('history_created', hear);
}

/** The provider's history has answers that came without a caller, and those that the relay still delivers. */
export const lateAnswer: LateAnswer = async (webBase, request) => {
  const opened = await providerFor(webBase).catch((cause: unknown) => {
    // An own text, so that it isn't taken for the wallet's answer.
    throw new Error('The relay can’t be reached', { cause });
  });
  const { history } = opened.client.core;
  return new Promise((resolve, reject) => {
    const read = (note: RequestNote | undefined) => {
      if (String(note?.id) !== request || !note?.response) return;
      history.off('history_updated', read);
      if ('error' in note.response) reject(note.response.error);
      else resolve(note.response.result);
    };
    history.on('history_updated', read);
    read(history.records.get(Number(request)));
  });
};

/** The connected session of the provider; undefined without an account. */
function sessionOf(opened: Provider): WalletSession | undefined {
  // "eip155:56:0x…": the account stands behind its chain.
  const accounts = (opened.session?.namespaces.eip155?.accounts ?? []).map((one) => one.split(':'));
  const [, home] = accounts[0] ?? [];
  if (!home) return undefined;
  return {
    chainIds: [...new Set(accounts.map(([, id]) => Number(id)))],
    async request(method, params, chainId, onAsked) {
      if (method === 'eth_requestAccounts') return accounts.map(([, , address]) => address);
      const asked = [...params];
      const stopHearing = onAsked && hearRequest(opened, asked, onAsked);
      const answer = opened.request({ method, params: asked }, `eip155:${chainId ?? home}`);
      return answer.finally(stopHearing);
    },
    onAccounts(listener) {
      opened.on('accountsChanged', listener);
      opened.on('session_delete', () => listener([]));
    },
    end: () => opened.disconnect(),
  };
}

async function connect({ webBase, walletId, chainIds }: SessionWalletSettings) {
  const opened = await providerFor(webBase);
  const own = KNOWN[walletId ?? '']?.link;
  let openWallet: ((uri: string) => void) | undefined;
  const noApp = new Promise<never>((_resolve, reject) => {
    openWallet = (uri) => {
      void openLink(own ? `${own}/wc?uri=${encodeURIComponent(uri)}` : uri).then((isOpen) => {
        if (isOpen) return;
        opened.abortPairingAttempt();
        reject(new NoWalletAppError());
      });
    };
    opened.once('display_uri', openWallet);
  });
  const chains = (chainIds.length ? chainIds : USUAL_CHAINS).map((id) => `eip155:${id}`);
  const eip155 = { methods: METHODS, chains, events: ['accountsChanged'] };
  const connected = opened.connect({ optionalNamespaces: { eip155 } });
  try {
    await Promise.race([connected, noApp]);
  } finally {
    if (openWallet) opened.removeListener('display_uri', openWallet);
  }
  const session = sessionOf(opened);
  if (!session) throw new Error('The wallet has connected no account');
  const { native, universal } = opened.session?.peer.metadata.redirect ?? {};
  const href = own ?? (native || universal);
  if (href) await opened.client.core.storage.setItem(OPENED_WITH_REQUESTS, { href });
  return session;
}

/** The provider finds its session again by itself. */
export const resumeSession: ResumeSession = async (webBase) =>
  projectId ? sessionOf(await providerFor(webBase)) : undefined;

export const findSessionWallets: FindSessionWallets = async (settings) => {
  if (!projectId) return [];
  const name = KNOWN[settings.walletId ?? '']?.name ?? 'WalletConnect';
  return [{ name, connect: () => connect(settings) }];
};
