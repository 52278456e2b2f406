import { useEffect, useMemo, useState } from 'react';
import { useIsChatReady } from '@/foundation/chat/useIsChatReady';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { isRemoteChatMediaUri, type ChatMediaCacheRequest } from './mediaNames';
import {
  downloadAndCacheChatMedia,
  peekCachedChatMediaUri,
  removeCachedChatMedia,
} from './chatMediaCache';

const PAUSES_MS = [3000, 6000, 12_000, 24_000, 48_000];

interface Shown {
  uri: string;
  isCaching: boolean;
}

function initially(request: ChatMediaCacheRequest): Shown {
  const source = request.sourceUri.trim();
  if (!isRemoteChatMediaUri(source)) return { uri: source, isCaching: false };
  const copy = peekCachedChatMediaUri(request);
  return { uri: copy ?? '', isCaching: !copy };
}

/** Binds a picture of a message to its copy on this device, which is fetched when it is not there. */
export function useChatMediaCache(wanted: ChatMediaCacheRequest) {
  const { sourceUri, kind, messageId, fileName } = wanted;
  const request = useMemo<ChatMediaCacheRequest>(
    () => ({ sourceUri, kind, messageId, fileName }),
    [sourceUri, kind, messageId, fileName],
  );
  const source = sourceUri.trim();
  const isRemote = isRemoteChatMediaUri(source);
  const isOnline = useIsChatReady();
  const [turns] = useState(latestOnly);
  const [found, setFound] = useState<Shown & { request: ChatMediaCacheRequest }>();
  // A copy found for another source is never shown for this one, not even for a moment.
  const shown = found?.request === request ? found : initially(request);

  // Downloads that failed are tried again after a pause, as long as the picture is on screen.
  useEffect(() => {
    const isNewest = turns.begin();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const fetch = async (pauses: readonly number[]) => {
      const copy = await downloadAndCacheChatMedia(request);
      if (!isNewest()) return;
      setFound({ request, uri: copy ?? request.sourceUri.trim(), isCaching: false });
      const [pause, ...later] = pauses;
      if (!copy && pause) timer = setTimeout(() => void fetch(later), pause);
    };
    // A copy that was seen in this run is shown already.
    const isMissing = peekCachedChatMediaUri(request) === undefined;
    if (isMissing && isRemoteChatMediaUri(request.sourceUri)) void fetch(PAUSES_MS);
    return () => {
      turns.cancel();
      clearTimeout(timer);
    };
  }, [turns, request, isOnline]);

  /** Drops a copy that can't be drawn and shows the original address; the next time it is downloaded anew. */
  const fallbackToRemote = () => {
    turns.cancel();
    setFound({ request, uri: source, isCaching: false });
    void removeCachedChatMedia(request);
  };

  return {
    uri: shown.uri,
    isCaching: shown.isCaching,
    isUsingCache: isRemote && shown.uri !== '' && shown.uri !== source,
    fallbackToRemote,
  };
}
