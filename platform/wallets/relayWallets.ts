import { withTimeout } from '@/foundation/flow/withTimeout';
import { readNativeConfig } from '@/platform/config/nativeConfig';
import { openLink } from '@/platform/device/openLink';
import { loadRelayClient, mayHaveWalletApps, ownSite } from './relayClient';
import {
  OTHER_DEVICE,
  type LateAnswer,
  type ResumeSession,
  type SessionWallet,
  type SessionWalletSettings,
  type WalletCode,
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

/** The wallets that are offered, by their ids in the public registry, with the links that open them. */
const APPS = [
  {
    id: '971e689d0a5be527bac79629b4ee9b925e82208e5168b733496a09c0faed0709',
    brand: 'okx',
    name: 'OKX Wallet',
    links: ['okxwallet://main', 'okex://main'],
  },
  {
    id: '20459438007b75f4f4acb98bf29aa3b800550309646d375da5fd4aac6c2a2c66',
    brand: 'tokenpocket',
    name: 'TokenPocket',
    links: ['tpoutside://'],
  },
  {
    id: '8a0ee50d1f22f6651afcae7eb4253e52a3310b90af5daef78a8c4929a9bb99d4',
    brand: 'binance',
    name: 'Binance Wallet',
    links: ['bnc://app.binance.com/cedefi'],
  },
] as const;

/** The key under which the provider stores the app that it opens for each request. */
const OPENED_WITH_REQUESTS = 'WALLETCONNECT_DEEPLINK_CHOICE';

const VOUCH_MS = 2000;
/** Where its relay can't be reached, the client tries for more than a minute before it fails. */
const CODE_MS = 20_000;
const END_MS = 5000;

/** Made at first use: from then on it talks with its relay. */
async function openProvider(projectId: string, webBase: string) {
  const client = await loadRelayClient();
  const opened = await client.init({
    projectId,
    // No usage data for the relay's operator.
    telemetryEnabled: false,
    // Failures reach the caller; the provider would only log answers that nobody waits for: see `lateAnswer`.
    logger: 'fatal',
    metadata: {
      name: 'Vorna',
      description: 'Vorna Mobile App',
      url: ownSite(webBase),
      icons: [],
      redirect: { native: 'vorna://walletconnect' },
    },
  });
  // In a browser, the relay's operator vouches for this page before each request. Where that is blocked, it may wait
  // for ever, and wallets answer without it as well.
  const { verify } = opened.client.core;
  const { register } = verify;
  verify.register = (asked) => withTimeout(register(asked), VOUCH_MS).catch(() => '');
  return opened;
}
let provider: ReturnType<typeof openProvider> | undefined;
type Provider = Awaited<ReturnType<typeof openProvider>>;

function providerFor(webBase: string) {
  if (typeof projectId !== 'string') throw new Error('This build has no relay for wallets');
  provider ??= openProvider(projectId, webBase);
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

/** Without a network, the wallet can't be told. Its session ends here all the same: the next user must not find it. */
async function endSession(opened: Provider): Promise<void> {
  const { topic } = opened.session ?? {};
  if (!topic) return;
  await withTimeout(opened.disconnect(), END_MS).catch(async () => {
    opened.session = undefined;
    await opened.client.session.delete(topic, { code: 6000, message: 'User disconnected.' });
  });
}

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
    isElsewhere: async () => !(await opened.client.core.storage.getItem(OPENED_WITH_REQUESTS)),
    onAccounts(listener) {
      opened.on('accountsChanged', listener);
      opened.on('session_delete', () => listener([]));
    },
    end: () => endSession(opened),
  };
}

/** Ends with the code of the newest try, or with its failure. */
let newestCode: Promise<unknown> = Promise.resolve();

/** Connects the wallet app that one of the `links` opens; without such an app, the wallet that reads the code. */
async function connect(
  { webBase, chainIds }: SessionWalletSettings,
  links: readonly string[],
  showCode: (code: WalletCode) => void,
  isWanted: () => boolean,
) {
  const opened = await providerFor(webBase);
  // The client doesn't say to which try a code belongs: one that was given up on a slow line may still get its own.
  await withTimeout(newestCode, CODE_MS);
  if (!isWanted()) throw new Error('Given up before a wallet was asked');
  /** The link that has opened a wallet of this device. */
  let own: string | undefined;
  let isHere = false;
  const offer = async (uri: string) => {
    if (!isWanted()) return;
    for (const link of links) {
      isHere = await openLink(`${link.replace(/\/$/, '')}/wc?uri=${encodeURIComponent(uri)}`);
      if (isHere) return void (own = link);
    }
    const openHere = async () => (isHere = await openLink(uri));
    showCode({ text: uri, ...(mayHaveWalletApps() && { openHere }) });
  };
  opened.on('display_uri', offer);
  const hasCode = new Promise((resolve) => opened.once('display_uri', resolve));
  const chains = (chainIds.length ? chainIds : USUAL_CHAINS).map((id) => `eip155:${id}`);
  const eip155 = { methods: METHODS, chains, events: ['accountsChanged'] };
  try {
    const connected = opened.connect({ optionalNamespaces: { eip155 } });
    newestCode = Promise.race([hasCode, connected]).catch(() => undefined);
    await withTimeout(newestCode, CODE_MS);
    await connected;
  } finally {
    opened.removeListener('display_uri', offer);
  }
  const session = sessionOf(opened);
  if (!session) throw new Error('The wallet has connected no account');
  const { native, universal } = opened.session?.peer.metadata.redirect ?? {};
  const href = isHere && (own ?? (native || universal));
  const { storage } = opened.client.core;
  // A wallet on another device isn't opened here.
  if (href) await storage.setItem(OPENED_WITH_REQUESTS, { href });
  else await storage.removeItem(OPENED_WITH_REQUESTS);
  return session;
}

/** The provider finds its session again by itself. */
export const resumeRelaySession: ResumeSession = async (webBase) =>
  projectId ? sessionOf(await providerFor(webBase)) : undefined;

/** Whether this build reaches wallets over a relay, and so also those on other devices. */
export const hasRelay = Boolean(projectId);

/** The wallets that the relay reaches, on this device or another one. */
export function relayWallets(settings: SessionWalletSettings): SessionWallet[] {
  if (!hasRelay) return [];
  const { walletId } = settings;
  const apps = APPS.filter(({ id }) => !walletId || id === walletId);
  const elsewhere: SessionWallet = {
    isRelayed: true,
    connect: (showCode, isWanted) => connect(settings, [], showCode, isWanted),
  };
  return [
    ...apps.map(({ name, brand, links }): SessionWallet => ({
      ...{ name, brand, isRelayed: true },
      connect: (showCode, isWanted) =>
        connect(settings, mayHaveWalletApps() ? links : [], showCode, isWanted),
    })),
    ...(!walletId || walletId === OTHER_DEVICE ? [elsewhere] : []),
  ];
}
