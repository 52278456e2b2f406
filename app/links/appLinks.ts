import { rooms } from '@/app/rooms';
import { once } from '@/foundation/flow/once';
import { normalizeExternalUrl } from '@/foundation/links/externalLinks';
import { provideHostHooks } from '@/foundation/navigation/hostHooks';
import { getLaunchLink, onAppLink } from '@/platform/links/appLinks';

const takers = rooms.flatMap((room) => room.links ?? []);

/** Where every link enters that opens the app, comes while it runs or is scanned; false for one that is nobody's. */
export async function handleVornaDeepLink(address: string): Promise<boolean> {
  const url = normalizeExternalUrl(address);
  if (!url) return false;
  try {
    for (const take of takers) if (await take(url)) return true;
  } catch (error) {
    // The link may carry a signature: only its failure is told.
    console.warn('[DeepLink] not handled:', error instanceof Error ? error.message : error);
  }
  return false;
}

/** Read once, also when the app is drawn anew. */
const openLaunchLink = once(async () => {
  const url = await getLaunchLink();
  if (url) await handleVornaDeepLink(url);
});

/** Brings every link to whom it belongs, until the function that it gives is called. */
export function followAppLinks(): () => void {
  const end = onAppLink((url) => void handleVornaDeepLink(url));
  const withdraw = provideHostHooks({ __onAppLink: handleVornaDeepLink });
  void openLaunchLink();
  return () => {
    end();
    withdraw();
  };
}
