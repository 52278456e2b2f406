import { getLegalPageBaseUrl } from '@/foundation/config/appConfig';
import { asFilledText } from '@/foundation/api/records';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { createStore } from '@/foundation/flow/store';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { queryClient } from '@/foundation/query/queryClient';
import { findSessionWallets, resumeSession } from '@/platform/wallets/sessionWallets';
import type {
  SessionWallet,
  WalletCode,
  WalletSession,
} from '@/platform/wallets/sessionWallets.types';
import { isSameAddress } from './activeWallet';
import { isWalletUserRejected, WalletError } from './walletError';

/** Binance Wallet in the public registry of wallets. */
export const BINANCE_WALLET_CONNECT_ID =
  '8a0ee50d1f22f6651afcae7eb4253e52a3310b90af5daef78a8c4929a9bb99d4';

/** The session of an earlier run is there at once, or it is not worth waiting for. */
const RESUME_MS = 5000;

export interface ConnectedWallet extends WalletSession {
  /** The selected address; changes when the user selects another one in the wallet. */
  readonly walletAddress: string;
  signMessage(text: string): Promise<string>;
}

/** How far the user has come on the way to a wallet. */
export type ConnectionStep =
  | { wallets: readonly SessionWallet[]; choose: (wallet: SessionWallet) => void }
  /** The wallet is asked; one that no app of this device has opened for reads the code. */
  | { wallet: SessionWallet; code?: WalletCode };

/** What the sheet above all pages shows; null while nothing is asked there. */
export const connectionStep = createStore<ConnectionStep | null>(null);

let current: ConnectedWallet | undefined;
let stopConnecting: (() => void) | undefined;

/** Also takes up a session of an earlier run of the app. */
export async function connectedWallet(): Promise<ConnectedWallet | undefined> {
  if (current) return current;
  const session = await earlierSession();
  return session && adoptWalletSession(session).catch(() => undefined);
}

const earlierSession = () =>
  withTimeout(resumeSession(getLegalPageBaseUrl()), RESUME_MS).catch(() => undefined);

async function adoptWalletSession(session: WalletSession): Promise<ConnectedWallet> {
  const accounts = await session.request('eth_requestAccounts', []).catch((error: unknown) => {
    throw isWalletUserRejected(error) ? new WalletError('cancelled') : error;
  });
  let address = asFilledText(Array.isArray(accounts) ? accounts[0] : undefined);
  if (!address) throw new WalletError('noSessionAccount');
  const wallet: ConnectedWallet = {
    ...session,
    get walletAddress() {
      return address ?? '';
    },
    async signMessage(text) {
      const signature = asFilledText(await session.request('personal_sign', [text, address]));
      if (!signature) throw new WalletError('emptySignature');
      return signature;
    },
  };
  session.onAccounts?.(([chosen]) => {
    if (chosen) address = chosen;
    else if (current === wallet) current = undefined;
  });
  current = wallet;
  return wallet;
}

/** Whoever pays needn't choose where a wallet shows this app their account already. */
async function narrowToAccount(
  wallets: readonly SessionWallet[],
  account: string,
): Promise<readonly SessionWallet[]> {
  if (wallets.length < 2) return wallets;
  const shown = await Promise.all(wallets.map((one) => one.accounts?.().catch(() => [])));
  const holder = wallets.find((_one, at) => shown[at]?.some((one) => isSameAddress(one, account)));
  return holder ? [holder] : wallets;
}

function chooseSessionWallet(wallets: readonly SessionWallet[]): Promise<SessionWallet> {
  const [only] = wallets;
  if (!only) return Promise.reject(new WalletError('sessionUnavailable'));
  if (wallets.length === 1) return Promise.resolve(only);
  return new Promise((resolve, reject) => {
    stopConnecting = () => reject(new WalletError('cancelled'));
    connectionStep.set({ wallets, choose: resolve });
  });
}

/** A wallet that connects after the user has cancelled is disconnected again. */
function openWalletSession(wallet: SessionWallet): Promise<WalletSession> {
  return new Promise((resolve, reject) => {
    let isWanted = true;
    stopConnecting = () => {
      isWanted = false;
      reject(new WalletError('cancelled'));
    };
    // Wallets of a browser ask in a window of their own.
    connectionStep.set(wallet.isRelayed ? { wallet } : null);
    const showCode = (code: WalletCode) => isWanted && connectionStep.set({ wallet, code });
    wallet
      .connect(showCode, () => isWanted)
      .then((session) => (isWanted ? resolve(session) : session.end()), reject);
  });
}

/** The chains that the wallet service supports; without them a wallet can still prove an address. */
const chainIds = async () =>
  (await queryClient.ensureQueryData(walletChainsQuery(true)).catch(() => [])).map(({ chainId }) =>
    Number(chainId),
  );

const connections = latestOnly();

interface WantedWallet {
  /** As in `SessionWalletSettings`. */
  walletId?: string;
  /** The account that has to sign, where it is known. */
  account?: string;
}

/** Connects a wallet that the user chooses, or the wanted one. An earlier session ends first. */
export async function connectWallet({
  walletId,
  account,
}: WantedWallet = {}): Promise<ConnectedWallet> {
  cancelWalletConnection();
  const isWanted = connections.begin();
  await disconnectWallet();
  const settings = { walletId, webBase: getLegalPageBaseUrl(), chainIds: await chainIds() };
  const found = await findSessionWallets(settings);
  const wallets = account ? await narrowToAccount(found, account) : found;
  if (!isWanted()) throw new WalletError('cancelled');
  try {
    return await adoptWalletSession(await openWalletSession(await chooseSessionWallet(wallets)));
  } finally {
    if (isWanted()) connectionStep.set(null);
  }
}

export async function disconnectWallet(): Promise<void> {
  const session = current ?? (await earlierSession());
  current = undefined;
  await session?.end().catch(() => undefined);
}

/** Stops connecting, for a page that is closed before a wallet has answered. */
export function cancelWalletConnection(): void {
  connections.cancel();
  stopConnecting?.();
  connectionStep.set(null);
}
