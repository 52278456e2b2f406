import { useEffect, useMemo, useState } from 'react';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { isRemoteChatMediaUri, type ChatMediaCacheRequest } from './mediaNames';
import {
  downloadAndCacheChatMedia,
  getCachedChatMediaUri,
  peekCachedChatMediaUri,
  removeCachedChatMedia,
} from './mediaStore';

interface ChatMediaSource extends ChatMediaCacheRequest {
  /** Off for media that is fetched only when somebody plays it. */
  autoDownload?: boolean;
}

interface Shown {
  uri: string;
  isCaching: boolean;
}

function initially(request: ChatMediaCacheRequest, autoDownload: boolean): Shown {
  const source = request.sourceUri.trim();
  if (!isRemoteChatMediaUri(source)) return { uri: source, isCaching: false };
  const copy = peekCachedChatMediaUri(request);
  if (copy) return { uri: copy, isCaching: false };
  return autoDownload ? { uri: '', isCaching: true } : { uri: source, isCaching: false };
}

/** Binds a picture, video or recording of a message to its copy on this device. */
export function useChatMediaCache({ autoDownload = true, ...wanted }: ChatMediaSource) {
  const { sourceUri, kind, messageId, fileName } = wanted;
  const request = useMemo<ChatMediaCacheRequest>(
    () => ({ sourceUri, kind, messageId, fileName }),
    [sourceUri, kind, messageId, fileName],
  );
  const source = sourceUri.trim();
  const isRemote = isRemoteChatMediaUri(source);
  const [turns] = useState(latestOnly);
  const [found, setFound] = useState<Shown & { request: ChatMediaCacheRequest }>();
  // What was found for another source is never shown for this one, not even for a moment.
  const shown = found?.request === request ? found : initially(request, autoDownload);

  useEffect(() => {
    const isNewest = turns.begin();
    const find = async () => {
      const copy = await getCachedChatMediaUri(request);
      if (copy || !autoDownload) return copy;
      return downloadAndCacheChatMedia(request);
    };
    if (isRemoteChatMediaUri(request.sourceUri)) {
      void find().then((copy) => {
        if (isNewest()) {
          setFound({ request, uri: copy ?? request.sourceUri.trim(), isCaching: false });
        }
      });
    }
    return turns.cancel;
  }, [turns, request, autoDownload]);

  /** Fetches it now, as when the user starts to play it. Gives the address to use. */
  const ensureCached = async (): Promise<string> => {
    if (!isRemote) return source;
    const isNewest = turns.begin();
    setFound({ request, uri: shown.uri, isCaching: true });
    const uri = (await downloadAndCacheChatMedia(request)) ?? source;
    if (isNewest()) setFound({ request, uri, isCaching: false });
    return uri;
  };

  /** For a copy that does not load: it is dropped, and fetched anew next time. */
  const fallbackToRemote = () => {
    turns.cancel();
    setFound({ request, uri: source, isCaching: false });
    void removeCachedChatMedia(request);
  };

  return {
    uri: shown.uri,
    isCaching: shown.isCaching,
    isUsingCache: isRemote && shown.uri !== '' && shown.uri !== source,
    ensureCached,
    fallbackToRemote,
    request,
  };
}
