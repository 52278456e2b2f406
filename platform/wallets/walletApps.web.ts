import type { WalletWindowChange } from './walletApps.types';

const SIZE = 'popup,width=400,height=720';

/** A browser has no wallet apps; a window of its own acts as one. */
let wallet: { window: Window | null; isReserved: boolean } = { window: null, isReserved: false };
/** Not from the beginning after a reload: a wallet that still asks keeps its window. */
let opened = Date.now();

// A wallet that nobody waited for has led back here: as one of its windows, the app would be asked to pay itself.
if (window.name.startsWith('vorna-wallet-')) window.name = '';

/** A name of its own each time: a window that is just closing would swallow the next page. */
const openWindow = (page: string) => window.open(page, `vorna-wallet-${++opened}`, SIZE);

/**
 * To be called at the tap: browsers block windows that come later, and a payment is prepared first.
 * Gives the way to close it again when nothing comes of it.
 */
export function reserveWalletWindow(): () => void {
  const reserved = { window: openWindow('/waiting.html'), isReserved: true };
  wallet = reserved;
  const close = () => {
    if (reserved.isReserved) reserved.window?.close();
    window.removeEventListener('pagehide', close);
  };
  // Nobody else would close it once this page is reloaded.
  window.addEventListener('pagehide', close);
  return close;
}

export async function openBridgePage(page: string, _links: readonly string[]): Promise<boolean> {
  if (wallet.isReserved && wallet.window && !wallet.window.closed) {
    wallet.isReserved = false;
    wallet.window.location.href = page;
  } else {
    wallet = { window: openWindow(page), isReserved: false };
  }
  return wallet.window !== null;
}

export async function openStorePage(_wallet: string): Promise<boolean> {
  return false;
}

/** A closed window tells nobody, but this one is then in use again. */
export function onWalletWindowChange(listener: (change: WalletWindowChange) => void): () => void {
  const hear = () => {
    if (wallet.window?.closed) listener('closed');
  };
  window.addEventListener('focus', hear);
  return () => window.removeEventListener('focus', hear);
}
