import { getUserCenterAppName } from '@/foundation/config/appConfig';
import { OKX_WALLET_WEB_HOST } from '@/foundation/links/externalLinks';
import { openBridgePage, openStorePage, reserveWalletWindow } from '@/platform/wallets/walletApps';
import type { ActiveEvmWallet, WalletBindSource } from '@/wallet/core/activeWallet';
import { WalletError } from '@/wallet/core/walletError';
import { buildBridgeUrl } from './bridgePages';
import type { Patience } from './handoff';
import type { HandoffKind, WalletApp } from './walletCallbackUrls';

interface WalletAppProfile {
  name: string;
  bindSource: WalletBindSource;
  /** The version of the bridge pages that it opens. */
  pages: string;
  patience: Record<HandoffKind, Patience>;
}

const toTheEnd: Patience = { reopensWhenBounced: false, afterReturnMs: null };
const untilBack: Patience = { reopensWhenBounced: false, afterReturnMs: 1500 };

export const WALLET_APPS: Record<WalletApp, WalletAppProfile> = {
  okx: {
    name: 'OKX Wallet',
    bindSource: 'okx',
    pages: '9',
    patience: {
      login: { reopensWhenBounced: true, afterReturnMs: 1500 },
      connect: untilBack,
      bind: untilBack,
      sign: toTheEnd,
    },
  },
  tp: {
    name: 'TokenPocket',
    bindSource: 'tokenpocket',
    pages: '3',
    patience: { login: untilBack, connect: untilBack, bind: toTheEnd, sign: toTheEnd },
  },
};

export function walletBridgeUrl(
  app: WalletApp,
  page: string,
  fields: Record<string, string | undefined>,
) {
  return buildBridgeUrl(page, fields, WALLET_APPS[app].pages);
}

export const loginBridgeUrl = (app: WalletApp) => (state: string) => {
  const appName = getUserCenterAppName();
  return app === 'okx'
    ? walletBridgeUrl(app, 'okx-login-bridge', { state, appName })
    : walletBridgeUrl(app, 'wallet-browser-login', { wallet: app, state, appName });
};

/** Opens a page inside the wallet app; fails with what the user can do about it. */
export async function openWalletBrowser(app: WalletApp, page: string): Promise<void> {
  if (app === 'okx') {
    const inside = `wallet/dapp/url?dappUrl=${encodeURIComponent(page)}`;
    // The download page doesn't get the bridge page's address: its server would learn what is to be signed.
    const links = [`okxwallet://${inside}`, `okx://${inside}`, `${OKX_WALLET_WEB_HOST}/download`];
    if (!(await openBridgePage(page, links))) throw new WalletError('okxNotOpened');
    return;
  }
  const params = JSON.stringify({ url: page, chain: 'ETH', source: 'Vorna' });
  const links = [`tpdapp://open?params=${encodeURIComponent(params)}`, 'tpdapp://'];
  if (await openBridgePage(page, links)) return;
  const { name } = WALLET_APPS[app];
  throw new WalletError((await openStorePage(app)) ? 'appNotFound' : 'appNotOpened', { name });
}

/**
 * Opens the wallet's window at the tap that starts a payment, before anything is awaited: browsers block later ones.
 * Returns a function that closes it when the payment ends before its wallet is asked.
 */
export function reserveWindowForWallet({
  bindSource,
}: Pick<ActiveEvmWallet, 'bindSource'>): () => void {
  const isReachedByPage =
    bindSource === null || bindSource === 'okx' || bindSource === 'tokenpocket';
  return isReachedByPage ? reserveWalletWindow() : () => undefined;
}
