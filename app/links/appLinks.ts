import { rooms } from '@/app/rooms';
import { once } from '@/foundation/flow/once';
import { normalizeExternalUrl } from '@/foundation/links/externalLinks';
import { getLaunchLink, onAppLink } from '@/platform/links/appLinks';

const takers = rooms.flatMap((room) => room.links ?? []);

/** Where every link enters that opens the app or comes while it runs. */
export async function takeAppLink(address: string): Promise<void> {
  const url = normalizeExternalUrl(address);
  if (!url) return;
  try {
    for (const take of takers) if (await take(url)) return;
  } catch (error) {
    // The link may carry a signature: only its failure is told.
    console.warn('[DeepLink] not handled:', error instanceof Error ? error.message : error);
  }
}

/** Read once, also when the app is drawn anew. */
const openLaunchLink = once(async () => {
  const url = await getLaunchLink();
  if (url) await takeAppLink(url);
});

/** Brings every link to whom it belongs, until the function that it gives is called. */
export function followAppLinks(): () => void {
  const end = onAppLink((url) => void takeAppLink(url));
  void openLaunchLink();
  return end;
}
