import type {
  FindSessionWallets,
  LateAnswer,
  ResumeSession,
  SessionWallet,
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

export const findSessionWallets: FindSessionWallets = async ({ webBase }) => {
  let found = await announced();
  if (!found.length) {
    await loadTestWallet(webBase);
    found = await announced();
  }
  return found.map(({ info, provider }): SessionWallet => ({
    name: info.name,
    connect: async () => ({
      request(method, params, _chainId, onAsked) {
        onAsked?.();
        return provider.request({ method, params });
      },
      onAccounts: (listener) => void provider.on?.('accountsChanged', listener),
      end: async () => undefined,
    }),
  }));
};

/** A browser wallet has no session to resume: it remembers by itself which pages it has allowed. */
export const resumeSession: ResumeSession = async () => undefined;

export const lateAnswer: LateAnswer = () =>
  Promise.reject(new Error('A browser’s wallet answers only the page that has asked'));
