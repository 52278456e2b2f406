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

export function onAppLink(listener: (url: string) => void): () => void {
  const channel = new BroadcastChannel(CHANNEL);
  const hear = ({ data }: MessageEvent<unknown>) => {
    if (typeof data !== 'string' || !data.startsWith('vorna://')) return;
    channel.postMessage('taken');
    listener(data);
  };
  channel.onmessage = hear;
  // From a wallet's window that is being closed.
  window.addEventListener('message', hear);
  return () => {
    channel.close();
    window.removeEventListener('message', hear);
  };
}
