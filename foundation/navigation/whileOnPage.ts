import { shownUserProfile } from '@/foundation/people/profileLayer';
import { whileSignedIn } from '@/foundation/session/perAccount';
import { whileNothingOpened } from '@/foundation/ui/layers/openLayers';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { navigationRef } from './navigationRef';

/** The open page and chat: one chat can take the place of another on the same page. */
function place(): string | undefined {
  const page = navigationRef.isReady() ? navigationRef.getCurrentRoute() : undefined;
  if (page?.name !== 'Chat') return page?.key;
  return page.key + TUIStore.getData(StoreName.CONV, 'currentConversationID');
}

/**
 * To be called at the tap. Tells whether the user still is where they were, with nothing new open above it, and still
 * the same: a late answer opens, closes and leads nobody who has moved on.
 */
export function whileOnPage(): () => boolean {
  const isHere = whileSignedIn();
  const isOnTop = whileNothingOpened();
  const [at, person] = [place(), shownUserProfile()];
  return () => isHere() && place() === at && shownUserProfile() === person && isOnTop();
}

/**
 * To be called at the tap. Names whom or what an answer is about once its reader has gone on: over somebody else's
 * card or chat it would seem to be about them.
 */
export function nameOnceGone(name: string | undefined): () => string | undefined {
  const isThere = whileOnPage();
  return () => (isThere() ? undefined : name);
}
