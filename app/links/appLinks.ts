import { rooms } from '@/app/rooms';
import { once } from '@/foundation/flow/once';
import { normalizeExternalUrl } from '@/foundation/links/externalLinks';
import { provideHostHooks } from '@/foundation/navigation/hostHooks';
import { getLaunchLink, onAppLink } from '@/platform/links/appLinks';

const takers = rooms.flatMap((room) => room.links ?? []);

/** Handles every link that opens the app, comes while it runs or is scanned; false for unknown ones. */
export async function handleVornaDeepLink(address: string): Promise<boolean> {
  const url = normalizeExternalUrl(address);
  if (!url) return false;
  try {
    for (const take of takers) if (await take(url)) return true;
  } catch (error) {
    // The link may contain a signature, so only the error is logged.
    console.warn('[DeepLink] not handled:', error instanceof Error ? error.message : error);
  }
  return false;
}

/** Read only once, even if the app is mounted again. */
const openLaunchLink = once(async () => {
  const url = await getLaunchLink();
  if (url) await handleVornaDeepLink(url);
});

/** Passes every link to its handler. Returns a function that stops it. */
export function followAppLinks(): () => void {
  const end = onAppLink((url) => void handleVornaDeepLink(url));
  const withdraw = provideHostHooks({ __onAppLink: handleVornaDeepLink });
  void openLaunchLink();
  return () => {
    end();
    withdraw();
  };
}
