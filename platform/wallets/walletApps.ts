import { onForegroundChange } from '@/platform/device/appState';
import { openLink } from '@/platform/device/openLink';
import type { WalletWindowChange } from './walletApps.types';

/** Opens a page inside a wallet app by the first link that the phone can open. */
export async function openBridgePage(_page: string, links: readonly string[]): Promise<boolean> {
  for (const link of links) if (await openLink(link)) return true;
  return false;
}

const STORE_PAGES = {
  tp: 'market://search?c=apps&q=TokenPocket',
  binance: 'market://search?c=apps&q=Binance',
};

export function openStorePage(wallet: keyof typeof STORE_PAGES): Promise<boolean> {
  return openLink(STORE_PAGES[wallet]);
}

export const onWalletWindowChange = (listener: (change: WalletWindowChange) => void) =>
  onForegroundChange((isHere) => listener(isHere ? 'returned' : 'left'));

/** A phone opens its wallet apps at any time. */
export function reserveWalletWindow(): () => void {
  return () => undefined;
}
