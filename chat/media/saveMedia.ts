import { downloadWithOverlay } from '@/chat/files/chatFileDownload';
import { t, type TextKey } from '@/foundation/i18n/texts';
import { SaveImageError, saveImageToAlbum, saveVideoToAlbum } from '@/foundation/media/images';
import { showToast } from '@/foundation/ui/toasts/toasts';
import type { PreviewMediaItem, VideoSource } from './mediaPreview';
import type { ChatMediaCacheRequest } from './mediaNames';
import { downloadAndCacheChatMedia } from './chatMediaCache';

/** Albums take local files only. */
async function localCopy(request: ChatMediaCacheRequest): Promise<string> {
  const copy =
    (await downloadAndCacheChatMedia(request)) ?? (await downloadAndCacheChatMedia(request));
  if (!copy) throw new Error(`Not fetched: ${request.kind}`);
  return copy;
}

const failed = (error: unknown, denied: TextKey, missing: TextKey, other: TextKey): void => {
  const code = error instanceof SaveImageError ? error.code : undefined;
  const key =
    code === 'permission_denied' ? denied : code === 'camera_unavailable' ? missing : other;
  console.warn('[chat] not saved', error);
  showToast({ type: 'error', text1: t(key as 'common.cancel') });
};

/** Makes a copy that bears a name; null when it can't, and the picture is saved as it is. */
type Mark = (uri: string) => Promise<string | null>;

/** Puts the picture into the album and says how it went. */
export async function saveImageToGallery(
  { url, messageId }: PreviewMediaItem,
  mark: Mark = () => Promise.resolve(null),
): Promise<void> {
  try {
    const copy = await localCopy({ sourceUri: url, kind: 'image', messageId });
    await saveImageToAlbum((await mark(copy)) ?? copy);
    showToast({ type: 'success', text1: t('imagePreview.saveSuccess') });
  } catch (error) {
    failed(
      error,
      'common.photoLibraryPermissionDenied',
      'common.photoLibraryUnavailable',
      'imagePreview.saveFailed',
    );
  }
}

export async function saveVideo({ url, messageID }: VideoSource): Promise<void> {
  const request = { sourceUri: url, kind: 'video', messageId: messageID } as const;
  const copy = await downloadWithOverlay(request);
  if (!copy) return showToast({ type: 'error', text1: t('chatVideo.downloadFailedRetry') });
  try {
    await saveVideoToAlbum(copy);
    showToast({ type: 'success', text1: t('chatVideo.savedToAlbum') });
  } catch (error) {
    failed(
      error,
      'chatVideo.storageRequiredVideo',
      'chatVideo.cannotSaveToAlbum',
      'chatVideo.saveFailedRetry',
    );
  }
}
