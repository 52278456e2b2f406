import { readNativeConfig } from '@/platform/config/nativeConfig';

/** Pages that stand for another app hand their links over here; see `public/return.html`. */
const CHANNEL = 'vorna-links';

/** A link in "?link=…", or the page's own address when it is more than the app's front door. */
export async function getLaunchLink(): Promise<string | null> {
  const { href, pathname, search } = window.location;
  const link = new URLSearchParams(search).get('link') ?? (pathname === '/' ? null : href);
  // Taken once: loading the page again must not repeat it.
  if (link) window.history.replaceState(null, '', '/');
  return link;
}

/**
 * Any page that has a reference to our window can send messages to it: only our own and those of the wallets are
 * accepted.
 */
function isTrusted(origin: string): boolean {
  const { WEB_LOGIN_BASE_URL, API_BASE_URL } = readNativeConfig();
  const pages = String(WEB_LOGIN_BASE_URL || API_BASE_URL || '');
  return (
    origin === window.location.origin || (URL.canParse(pages) && new URL(pages).origin === origin)
  );
}

export function onAppLink(listener: (url: string) => void): () => void {
  const channel = new BroadcastChannel(CHANNEL);
  const hear = ({ data }: MessageEvent<unknown>) => {
    if (typeof data !== 'string' || !data.startsWith('vorna://')) return;
    channel.postMessage('taken');
    listener(data);
  };
  channel.onmessage = hear;
  // A link may have come while this page was loading.
  channel.postMessage('listening');
  // From a wallet's window that is being closed.
  const hearWindow = (event: MessageEvent<unknown>) => {
    if (isTrusted(event.origin)) hear(event);
  };
  window.addEventListener('message', hearWindow);
  return () => {
    channel.close();
    window.removeEventListener('message', hearWindow);
  };
}
