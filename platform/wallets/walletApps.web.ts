import type { WalletWindowChange } from './walletApps.types';

const SIZE = 'popup,width=400,height=720';

/** A browser has no wallet apps; a window of its own acts as one. */
let wallet: { window: Window | null; isReserved: boolean } = { window: null, isReserved: false };
/** Numbers the windows. Begins with the time, so that after a reload a window that is still open isn't reused. */
let opened = Date.now();

// A wallet's return has loaded the app in the wallet's own window: with that name, the app would open the next payment
// in itself.
if (window.name.startsWith('vorna-wallet-')) window.name = '';

/** A name of its own each time: a window that is just closing would swallow the next page. */
const openWindow = (page: string) => window.open(page, `vorna-wallet-${++opened}`, SIZE);

/**
 * Opens the wallet's window at the tap, since browsers block later ones and a payment is prepared first. Returns a
 * function that closes it if it wasn't needed.
 */
export function reserveWalletWindow(): () => void {
  const reserved = { window: openWindow('/waiting.html'), isReserved: true };
  wallet = reserved;
  const close = () => {
    if (reserved.isReserved) reserved.window?.close();
    window.removeEventListener('pagehide', close);
  };
  // After a reload of this page the window could not be closed any more.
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

/** Closing a window sends no event, but this page then gets the focus. */
export function onWalletWindowChange(listener: (change: WalletWindowChange) => void): () => void {
  const hear = () => {
    if (wallet.window?.closed) listener('closed');
  };
  window.addEventListener('focus', hear);
  return () => window.removeEventListener('focus', hear);
}
