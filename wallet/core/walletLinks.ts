import { splitLink } from './bridgeCallback';
import { routeBrowserWalletLoginDeepLink } from './browserWalletLogin';

/** A step that waits for a wallet app's answer takes its return link; true when it was one. */
type ReturnHandler = (url: string) => Promise<boolean>;
const returnHandlers = new Set<ReturnHandler>();

/** For the wallet's own steps: connecting, binding, signing. */
export function registerWalletReturn(handler: ReturnHandler): () => void {
  returnHandlers.add(handler);
  return () => void returnHandlers.delete(handler);
}

async function offer(url: string): Promise<boolean> {
  for (const handler of returnHandlers) if (await handler(url)) return true;
  return false;
}

/** Takes every return of a wallet's own browser, whether anybody waits for it or not. */
export async function dispatchBrowserWalletDeepLink(url: string): Promise<boolean> {
  const link = splitLink(url);
  const isReturn =
    link?.scheme === 'vorna' &&
    link.host === 'wallet' &&
    ['login', 'sign', 'bind'].includes(link.path);
  if (!isReturn) return false;
  if (!(await routeBrowserWalletLoginDeepLink(url))) await offer(url);
  return true;
}

/** False only for a link that is no return of the OKX wallet. */
export async function dispatchOkxWalletDeepLink(url: string): Promise<boolean> {
  const link = splitLink(url);
  const isReturn =
    link?.scheme === 'vorna' &&
    link.host === 'okx' &&
    ['connect', 'bind', 'sign'].includes(link.path);
  if (!isReturn) return false;
  await offer(url);
  return true;
}

const retries = new Set<() => Promise<void>>();

/** For steps that keep an answer which came while they were not listening. */
export function registerWalletRetry(retry: () => Promise<void>): () => void {
  retries.add(retry);
  return () => void retries.delete(retry);
}

export async function retryPendingOkxWalletCallbacks(): Promise<void> {
  for (const retry of retries) await retry();
}
