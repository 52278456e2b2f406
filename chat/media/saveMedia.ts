import { downloadWithOverlay } from '@/chat/files/chatFileDownload';
import { AppError } from '@/foundation/errors/appError';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { SaveImageError, saveImageToAlbum, saveVideoToAlbum } from '@/foundation/media/images';
import { attempt, succeeds, type TellFailure } from '@/foundation/ui/attempt';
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

interface Reasons {
  denied: PlainTextKey;
  missing: PlainTextKey;
  other: PlainTextKey;
  /** Stands below `other`. */
  hint?: PlainTextKey;
}

const tellNotSaved =
  ({ denied, missing, other, hint }: Reasons): TellFailure =>
  (error) => {
    const words = { permission_denied: denied, camera_unavailable: missing, save_failed: other };
    const code = error instanceof SaveImageError ? error.code : 'save_failed';
    showToast({
      type: 'error',
      text1: t(words[code]),
      text2: code === 'save_failed' && hint ? t(hint) : undefined,
    });
  };

/** Makes a copy that bears a name; null when it can't, and the picture is saved as it is. */
type Mark = (uri: string) => Promise<string | null>;

/** Puts the picture into the album and says how it went. */
export async function saveImageToGallery(
  { url, messageId }: PreviewMediaItem,
  mark: Mark = () => Promise.resolve(null),
): Promise<void> {
  const save = async () => {
    const copy = await localCopy({ sourceUri: url, kind: 'image', messageId });
    await saveImageToAlbum((await mark(copy)) ?? copy);
  };
  const failure = tellNotSaved({
    denied: 'common.photoLibraryPermissionDenied',
    missing: 'common.photoLibraryUnavailable',
    other: 'imagePreview.saveFailed',
    hint: 'imagePreview.retryLater',
  });
  if (!(await succeeds(save, failure))) return;
  showToast({ type: 'success', text1: t('imagePreview.saveSuccess') });
}

export async function saveVideo({ url, messageID }: VideoSource): Promise<void> {
  const request = { sourceUri: url, kind: 'video', messageId: messageID } as const;
  const download = async () => {
    const copy = await downloadWithOverlay(request);
    if (!copy) throw new AppError('failed', 'chatVideo.downloadFailedRetry');
    return copy;
  };
  const copy = await attempt(download, 'chatVideo.downloadFailedRetry');
  if (!copy) return;
  const failure = tellNotSaved({
    denied: 'chatVideo.storageRequiredVideo',
    missing: 'chatVideo.cannotSaveToAlbum',
    other: 'chatVideo.saveFailedRetry',
  });
  if (!(await succeeds(() => saveVideoToAlbum(copy), failure))) return;
  showToast({ type: 'success', text1: t('chatVideo.savedToAlbum') });
}
