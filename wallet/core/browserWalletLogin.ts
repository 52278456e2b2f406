import { getLegalPageBaseUrl } from '@/foundation/config/appConfig';
import { randomHex } from '@/platform/device/random';
import { openBridgePage, openStorePage } from '@/platform/wallets/walletApps';
import {
  isHandoffAlive,
  readSignedCallback,
  splitLink,
  type BrowserWallet,
  type WalletBridgeCallback,
} from './bridgeCallback';
import { bridgePageUrl } from './bridgePages';
import { loginReturns } from './loginReturns';
import { WalletError } from './walletError';
import { pendingRecord, textField } from './pendingRecord';

interface PendingLogin {
  state: string;
  wallet: BrowserWallet;
  createdAt: number;
}

const walletOf = (value: unknown): BrowserWallet | undefined =>
  value === 'tp' || value === 'binance' ? value : undefined;

const pending = pendingRecord<Omit<PendingLogin, 'createdAt'>>(
  'vorna_browser_wallet_login_pending',
  ({ state, wallet }) => {
    const known = { state: textField(state), wallet: walletOf(wallet) };
    return known.state && known.wallet ? { state: known.state, wallet: known.wallet } : undefined;
  },
);
const lateCallback = pendingRecord<{ url: string }>(
  'vorna_browser_wallet_login_late_callback',
  ({ url }) => {
    const known = textField(url);
    return known ? { url: known } : undefined;
  },
);
const returns = loginReturns((url) => lateCallback.write({ url, createdAt: Date.now() }));

export function browserWalletDisplayName(wallet: BrowserWallet): string {
  return wallet === 'tp' ? 'TokenPocket' : 'Binance Wallet';
}

export function getBrowserWalletBindSource(wallet: BrowserWallet): 'tokenpocket' | 'binance' {
  return wallet === 'tp' ? 'tokenpocket' : 'binance';
}

export async function launchBrowserWalletLogin(
  wallet: BrowserWallet,
  { webBase = getLegalPageBaseUrl() }: { webBase?: string } = {},
): Promise<{ state: string; wallet: BrowserWallet }> {
  if (wallet === 'binance') throw new WalletError('binanceNotSetUp');
  const state = randomHex(16);
  await lateCallback.remove();
  await pending.write({ state, wallet, createdAt: Date.now() });
  try {
    const url = bridgePageUrl(webBase, 'wallet-browser-login.html', { wallet, state }, '3');
    const params = JSON.stringify({ url, chain: 'ETH', source: 'Vorna' });
    const links = [`tpdapp://open?params=${encodeURIComponent(params)}`, 'tpdapp://'];
    if (await openBridgePage(url, links)) return { state, wallet };
    const name = browserWalletDisplayName(wallet);
    const canInstall = await openStorePage(wallet);
    throw new WalletError(canInstall ? 'appNotFound' : 'appNotOpened', { name });
  } catch (error) {
    await pending.remove();
    throw error;
  }
}

export function parseBrowserWalletLoginCallbackUrl(url: string): WalletBridgeCallback | undefined {
  const link = splitLink(url);
  if (!link || link.scheme !== 'vorna' || link.host !== 'wallet' || link.path !== 'login') {
    return undefined;
  }
  return { ...readSignedCallback(link.query), wallet: walletOf(link.query.get('wallet')) };
}

export async function peekPendingBrowserWalletLogin(
  state?: string,
): Promise<PendingLogin | undefined> {
  const record = await pending.read();
  if (!record) return undefined;
  if (!isHandoffAlive(record.createdAt)) {
    await pending.remove();
    return undefined;
  }
  return state === undefined || record.state === state ? record : undefined;
}

export async function consumePendingBrowserWalletLogin(
  state: string,
): Promise<PendingLogin | undefined> {
  const record = await peekPendingBrowserWalletLogin(state);
  if (record) await pending.remove();
  return record;
}

async function isExpected(url: string): Promise<boolean> {
  const callback = parseBrowserWalletLoginCallbackUrl(url);
  if (!callback?.state) return false;
  const record = await peekPendingBrowserWalletLogin(callback.state);
  return !!record && (!callback.wallet || callback.wallet === record.wallet);
}

export const subscribeBrowserWalletLoginDeepLink = returns.subscribe;

/** False when the link is no return of a wallet's sign-in page; one that nobody waits for is dropped. */
export async function routeBrowserWalletLoginDeepLink(url: string): Promise<boolean> {
  if (!parseBrowserWalletLoginCallbackUrl(url)) return false;
  if (await isExpected(url)) await returns.deliver(url);
  return true;
}

export async function consumeLateBrowserWalletLoginCallbackUrl(): Promise<string | undefined> {
  const late = await lateCallback.read();
  if (!late) return undefined;
  await lateCallback.remove();
  return isHandoffAlive(late.createdAt) && (await isExpected(late.url)) ? late.url : undefined;
}
