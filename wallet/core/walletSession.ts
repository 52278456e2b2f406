import { getLegalPageBaseUrl } from '@/foundation/config/appConfig';
import { asFilledText } from '@/foundation/api/records';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { findSessionWallets } from '@/platform/wallets/sessionWallets';
import type { SessionWallet, WalletSession } from '@/platform/wallets/sessionWallets.types';
import { isWalletUserRejected, WalletError } from './walletError';

/** Binance Wallet in the public registry of wallets. */
export const BINANCE_WALLET_CONNECT_ID =
  '8a0ee50d1f22f6651afcae7eb4253e52a3310b90af5daef78a8c4929a9bb99d4';

export interface ConnectedWallet extends WalletSession {
  walletAddress: string;
  signMessage(text: string): Promise<string>;
}

let current: ConnectedWallet | undefined;
let stopChoosing: (() => void) | undefined;

export const connectedWallet = (): ConnectedWallet | undefined => current;

function choose(wallets: readonly SessionWallet[]): Promise<SessionWallet> {
  const [only] = wallets;
  if (!only) return Promise.reject(new WalletError('sessionUnavailable'));
  if (wallets.length === 1) return Promise.resolve(only);
  return new Promise((resolve, reject) => {
    stopChoosing = () => reject(new WalletError('cancelled'));
    showThemedAlert({
      title: t('walletSession.choose'),
      cancelable: false,
      buttons: [
        ...wallets.map((wallet) => ({ text: wallet.name, onPress: () => resolve(wallet) })),
        { text: t('common.cancel'), style: 'cancel' as const, onPress: stopChoosing },
      ],
    });
  });
}

/** Connects a wallet that the user chooses, or the one that is named. An earlier session ends first. */
export async function connectWallet(walletId?: string): Promise<ConnectedWallet> {
  await disconnectWallet();
  const webBase = getLegalPageBaseUrl();
  const session = await (await choose(await findSessionWallets({ walletId, webBase }))).connect();
  const accounts = await session.request('eth_requestAccounts', []).catch((error: unknown) => {
    throw isWalletUserRejected(error) ? new WalletError('cancelled') : error;
  });
  const walletAddress = asFilledText(Array.isArray(accounts) ? accounts[0] : undefined);
  if (!walletAddress) throw new WalletError('noSessionAccount');
  current = {
    ...session,
    walletAddress,
    async signMessage(text) {
      const signature = asFilledText(await session.request('personal_sign', [text, walletAddress]));
      if (!signature) throw new WalletError('emptySignature');
      return signature;
    },
  };
  return current;
}

export async function disconnectWallet(): Promise<void> {
  const session = current;
  current = undefined;
  await session?.end().catch(() => undefined);
}

/** For a page that is closed while the user still chooses. */
export const cancelWalletChoice = () => stopChoosing?.();
