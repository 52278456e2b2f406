import type { ChatMediaCacheRequest } from '@/chat/media/mediaNames';
import { downloadAndCacheChatMedia } from '@/chat/media/chatMediaCache';
import { createAccountStore, forSameAccount, whileSignedIn } from '@/foundation/session/perAccount';

export interface ChatFileDownloadProgress {
  /** Of the file, where it has one. */
  name: string;
  receivedBytes: number;
  /** 0 while it is unknown. */
  totalBytes: number;
}

/** The download that the dialog shows. */
export const chatFileDownload = createAccountStore<ChatFileDownloadProgress | null>(null);

/** Downloads that end sooner need no dialog. */
const QUICK_MS = 400;

/** Downloads a file if it isn't on the device. Files without a card show a dialog with the progress. */
export async function downloadWithOverlay(
  request: ChatMediaCacheRequest,
  name = '',
): Promise<string | null> {
  const isHere = whileSignedIn();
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
