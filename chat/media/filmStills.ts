import { useEffect } from 'react';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { useStore } from '@/foundation/flow/store';
import { createAccountStore, whileSignedIn } from '@/foundation/session/perAccount';
import { withMediaFacts } from '@/platform/media/pickers';
import { addToChatMediaCache, getCachedChatMediaUri } from './chatMediaCache';
import { isRemoteChatMediaUri } from './mediaNames';

interface Film {
  messageID: string;
  url: string;
}

/** The first frames of films that came without a poster, by message; "" for films that this device can't read. */
export const filmStills = createAccountStore<ReadonlyMap<string, string | undefined>>(new Map());

/** A list full of films needs one decoder, not one for each. */
const enqueue = serialQueue();

/** Made once, from the copy on this device; undefined while there is none. */
async function stillOf({ messageID, url }: Film): Promise<string | undefined> {
  const isHere = whileSignedIn();
  const place = {
    sourceUri: url,
    kind: 'image',
    messageId: `${messageID}:video-poster`,
    fileName: 'still.jpg',
  } as const;
  const kept = await getCachedChatMediaUri(place);
  if (kept) return kept;
  const copy = await getCachedChatMediaUri({ sourceUri: url, kind: 'video', messageId: messageID });
  if (!copy) return undefined;
  const film = { uri: copy, type: 'video/mp4', fileName: '', fileSize: 0 };
  const { snapshotPath } = await withMediaFacts(film);
  if (!snapshotPath) return '';
  return isHere() ? addToChatMediaCache(snapshotPath, place) : undefined;
}

/** Looks for the first frame of a film again, as after its download. */
export async function findStill(film: Film): Promise<void> {
  if (!isRemoteChatMediaUri(film.url) || filmStills.get().get(film.messageID) === '') return;
  const isHere = whileSignedIn();
  const still = await enqueue(() => stillOf(film)).catch((error: unknown) => {
    console.warn('[media] no first frame', error);
    return '';
  });
  if (isHere()) filmStills.set((known) => new Map(known).set(film.messageID, still));
}

/** The first frame of a film without a poster; "" as long as there is none. */
export function useStill({ messageID, url }: Film, isWanted: boolean): string {
  useEffect(() => {
    if (isWanted) void findStill({ messageID, url });
  }, [messageID, url, isWanted]);
  return useStore(filmStills, (known) => known.get(messageID)) ?? '';
}
