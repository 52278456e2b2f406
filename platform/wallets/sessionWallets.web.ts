import { withTimeout } from '@/foundation/flow/withTimeout';
import { keyValue } from '@/platform/storage/keyValue';
import { relayWallets, resumeRelaySession } from './relayWallets';
import {
  OTHER_DEVICE,
  type FindSessionWallets,
  type ResumeSession,
  type SessionWallet,
} from './sessionWallets.types';

/** How browsers' wallets make themselves known (EIP-6963). */
interface Announcement {
  info: { uuid: string; name: string };
  provider: {
    request(call: { method: string; params: readonly unknown[] }): Promise<unknown>;
    on?(event: 'accountsChanged', listener: (accounts: readonly string[]) => void): unknown;
  };
}

const ANSWER_MS = 150;
/** The wallet's own process may have to start first. */
const ACCOUNTS_MS = 1000;

async function announced(): Promise<Announcement[]> {
  const found = new Map<string, Announcement>();
  const listen = (event: Event) => {
    const { detail } = event as CustomEvent<Announcement>;
    found.set(detail.info.uuid, detail);
  };
  window.addEventListener('eip6963:announceProvider', listen);
  window.dispatchEvent(new Event('eip6963:requestProvider'));
  await new Promise((resolve) => setTimeout(resolve, ANSWER_MS));
  window.removeEventListener('eip6963:announceProvider', listen);
  return [...found.values()];
}

/** The services of a developer's machine have a wallet of their own; others have no such page. */
function loadTestWallet(webBase: string): Promise<void> {
  return new Promise((resolve) => {
    const script = document.createElement('script');
    script.type = 'module';
    script.src = `${webBase}/pages/testWallet.js`;
    script.onload = () => resolve();
    script.onerror = () => resolve();
    document.head.append(script);
  });
}

/** Stands in the browser's storage while there may be a session over the relay, whose client is loaded only then. */
const HAS_RELAYED = 'vorna_wallet_over_relay';

async function browserWallets(webBase: string): Promise<SessionWallet[]> {
  let found = await announced();
  if (!found.length) {
    await loadTestWallet(webBase);
    found = await announced();
  }
  return found.map(({ info, provider }): SessionWallet => ({
    name: info.name,
    async accounts() {
      const asked = provider.request({ method: 'eth_accounts', params: [] });
      const shown = await withTimeout(asked, ACCOUNTS_MS);
      return Array.isArray(shown) ? shown.map(String) : [];
    },
    connect: async () => ({
      request(method, params, _chainId, onAsked) {
        onAsked?.();
        return provider.request({ method, params });
      },
      onAccounts: (listener) => void provider.on?.('accountsChanged', listener),
      end: async () => undefined,
    }),
  }));
}

/** Browsers have wallets of their own. */
export const hasSessionWallets = true;

export const findSessionWallets: FindSessionWallets = async (settings) => {
  const { walletId, webBase } = settings;
  const relayed = relayWallets(settings);
  const own = walletId === OTHER_DEVICE ? [] : await browserWallets(webBase);
  // Whoever has chosen a wallet isn't asked once more, unless the browser has it, too.
  const [chosen] = walletId ? relayed : [];
  return [
    ...own.filter(({ name }) => !chosen || name === chosen.name),
    ...relayed.map((wallet) => ({
      ...wallet,
      async connect(...asked: Parameters<SessionWallet['connect']>) {
        const session = await wallet.connect(...asked);
        // Not before: a slow search for an earlier session may end meanwhile, and would remove it.
        await keyValue.setItem(HAS_RELAYED, 'yes');
        return session;
      },
    })),
  ];
};

/** A browser's own wallet has no session to resume: it remembers by itself which pages it has allowed. */
export const resumeSession: ResumeSession = async (webBase) => {
  if (!(await keyValue.getItem(HAS_RELAYED))) return undefined;
  const session = await resumeRelaySession(webBase);
  if (!session) await keyValue.removeItem(HAS_RELAYED);
  return session;
};
