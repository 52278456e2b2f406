import { randomHex } from '@/platform/device/random';
import { openBridgePage } from '@/platform/wallets/walletApps';
import {
  HANDOFF_LIFETIME_MS,
  isHandoffAlive,
  readSignedCallback,
  splitLink,
} from './bridgeCallback';
import { bridgePageUrl, okxWalletDownloadPage } from './bridgePages';
import { loginReturns } from './loginReturns';
import { WalletError } from './walletError';
import { pendingRecord, textField } from './pendingRecord';

const BOUNCE_WINDOW_MS = { from: 600, to: 8000 };

const pending = pendingRecord<{ state: string }>('vorna_okx_login_pending', ({ state }) => {
  const known = textField(state);
  return known ? { state: known } : undefined;
});
const lateCallback = pendingRecord<{ url: string }>('vorna_okx_login_late_callback', ({ url }) => {
  const known = textField(url);
  return known ? { url: known } : undefined;
});
const returns = loginReturns((url) => lateCallback.write({ url, createdAt: Date.now() }));

/** The sign-in under way: which state it waits for and how its page was opened. */
let active: { state: string; page: string; launchedAt: number; reopened: boolean } | undefined;

async function openInWallet(page: string) {
  const inside = `wallet/dapp/url?dappUrl=${encodeURIComponent(page)}`;
  const links = [
    `okxwallet://${inside}`,
    `okx://${inside}`,
    okxWalletDownloadPage(`okx://${inside}`),
  ];
  if (!(await openBridgePage(page, links))) throw new WalletError('okxNotOpened');
}

export async function launchOkxLoginFlow(webBase: string): Promise<string> {
  await lateCallback.remove();
  const state = randomHex(16);
  const page = bridgePageUrl(webBase, 'okx-login-bridge.html', { state }, '9');
  // A return that comes at once is judged by the newest launch.
  active = { state, page, launchedAt: Date.now(), reopened: false };
  await pending.write({ state, createdAt: Date.now() });
  await openInWallet(page);
  return state;
}

/** The wallet app sometimes sends the user straight back; its page is then opened once more. */
export async function maybeReopenOkxLoginAfterStaleBounce(): Promise<boolean> {
  const record = await pending.read();
  if (!record || !isHandoffAlive(record.createdAt) || !active || active.reopened) return false;
  const away = Date.now() - active.launchedAt;
  if (away < BOUNCE_WINDOW_MS.from || away > BOUNCE_WINDOW_MS.to) return false;
  active = { ...active, reopened: true, launchedAt: Date.now() };
  await openInWallet(active.page);
  return true;
}

export function matchesActiveOkxLoginState(state: string): boolean {
  return !active || active.state === state;
}

export async function peekPendingOkxState(state?: string): Promise<boolean> {
  const record = await pending.read();
  if (!record || !isHandoffAlive(record.createdAt)) return false;
  return state === undefined || record.state === state;
}

export async function consumePendingOkxState(state: string): Promise<boolean> {
  const record = await pending.read();
  if (!record || record.state !== state) return false;
  await clearOkxLoginSession();
  return isHandoffAlive(record.createdAt);
}

export async function clearOkxLoginSession(): Promise<void> {
  active = undefined;
  await pending.remove();
  await lateCallback.remove();
}

const SIGNED_KEYS = ['walletAddress', 'address', 'signature', 'message', 'messageB64'];

export function parseOkxLoginCallbackUrl(url: string) {
  const link = splitLink(url);
  if (!link || link.scheme !== 'vorna') return undefined;
  const isLogin = link.host === 'okx' && link.path === 'login';
  const isSignedAuth = link.host === 'auth' && SIGNED_KEYS.some((key) => link.query.has(key));
  return isLogin || isSignedAuth ? readSignedCallback(link.query) : undefined;
}

async function isExpected(url: string): Promise<boolean> {
  const state = parseOkxLoginCallbackUrl(url)?.state;
  return !!state && matchesActiveOkxLoginState(state) && (await peekPendingOkxState(state));
}

export const subscribeOkxLoginDeepLink = returns.subscribe;

export async function routeOkxLoginDeepLink(
  url: string,
): Promise<'not_login' | 'stale' | 'handled'> {
  if (!parseOkxLoginCallbackUrl(url)) return 'not_login';
  if (!(await isExpected(url))) {
    console.warn('[OKX login] drop stale deep link');
    return 'stale';
  }
  await returns.deliver(url);
  return 'handled';
}

export async function consumeLateOkxLoginCallbackUrl(): Promise<string | undefined> {
  const late = await lateCallback.read();
  if (!late) return undefined;
  await lateCallback.remove();
  const isFresh = Date.now() - late.createdAt <= HANDOFF_LIFETIME_MS;
  return isFresh && (await isExpected(late.url)) ? late.url : undefined;
}
