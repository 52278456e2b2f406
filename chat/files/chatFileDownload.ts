import type { ChatMediaCacheRequest } from '@/chat/media/mediaNames';
import { downloadAndCacheChatMedia } from '@/chat/media/chatMediaCache';
import { createStore } from '@/foundation/flow/store';

export interface ChatFileDownloadProgress {
  /** Of the file, where it has one. */
  name: string;
  receivedBytes: number;
  /** 0 while it is unknown. */
  totalBytes: number;
}

/** The one that a dialog shows. */
export const chatFileDownload = createStore<ChatFileDownloadProgress | null>(null);

/** What is here sooner needs no dialog. */
const QUICK_MS = 400;

/** Fetches what is not here yet; for files without a card of their own that tells how far it is. */
export async function downloadWithOverlay(
  request: ChatMediaCacheRequest,
  name = '',
): Promise<string | null> {
  let now: ChatFileDownloadProgress = { name, receivedBytes: 0, totalBytes: 0 };
  let isShown = false;
  const timer = setTimeout(() => {
    isShown = true;
    chatFileDownload.set(now);
  }, QUICK_MS);
  const copy = await downloadAndCacheChatMedia(request, {
    onProgress(receivedBytes, totalBytes) {
      now = { name, receivedBytes, totalBytes };
      if (isShown) chatFileDownload.set(now);
    },
  });
  clearTimeout(timer);
  if (isShown) chatFileDownload.set(null);
  return copy;
}
