import type { ChatMediaCacheRequest } from '@/chat/media/mediaNames';
import { downloadAndCacheChatMedia } from '@/chat/media/chatMediaCache';
import { createAccountStore, forSameAccount, whileHere } from '@/foundation/session/perAccount';

export interface ChatFileDownloadProgress {
  /** Of the file, where it has one. */
  name: string;
  receivedBytes: number;
  /** 0 while it is unknown. */
  totalBytes: number;
}

/** The one that a dialog shows. */
export const chatFileDownload = createAccountStore<ChatFileDownloadProgress | null>(null);

/** What is here sooner needs no dialog. */
const QUICK_MS = 400;

/** Fetches what is not here yet; for files without a card of their own that tells how far it is. */
export async function downloadWithOverlay(
  request: ChatMediaCacheRequest,
  name = '',
): Promise<string | null> {
  const isHere = whileHere();
  const show = (progress: ChatFileDownloadProgress | null) =>
    void (isHere() && chatFileDownload.set(progress));
  let now: ChatFileDownloadProgress = { name, receivedBytes: 0, totalBytes: 0 };
  let isShown = false;
  const timer = setTimeout(() => {
    isShown = true;
    show(now);
  }, QUICK_MS);
  const onProgress = (receivedBytes: number, totalBytes: number) => {
    now = { name, receivedBytes, totalBytes };
    if (isShown) show(now);
  };
  try {
    return await forSameAccount(() => downloadAndCacheChatMedia(request, { onProgress }));
  } finally {
    clearTimeout(timer);
    if (isShown) show(null);
  }
}
