import {
  classifyDocumentMedia,
  isImagePickerVideoAsset,
  type DocumentMedia,
} from '@/chat/files/pickedMedia';
import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TUIChatService } from '@/platform/im/engine';
import { isWholePicture, withMediaFacts } from '@/platform/media/pickers';
import type { PickedFile } from '@/platform/media/pickers.types';
import { beginSend } from '../beginSend';
import type { Composer } from '../composer';

/** Bytes. */
export const IM_MAX_FILE_BYTES = 100 * 1024 * 1024;

export const isFileOverImLimit = (size: number): boolean =>
  Number.isFinite(size) && size > IM_MAX_FILE_BYTES;

export function showFileTooLargeToast(size = 0): void {
  const text1 =
    size > 0
      ? t('media.tooLargeBy', { size: (size / 1024 / 1024).toFixed(1) })
      : t('media.tooLarge');
  showToast({ type: 'error', text1 });
}

class BrokenPicture extends Error {
  override name = 'BrokenPicture';
}

async function refuseBroken(file: PickedFile): Promise<void> {
  if (!(await isWholePicture(file.uri))) throw new BrokenPicture(file.fileName);
}

/** Sends files in the order in which they were chosen; each stands in the list at once. */
export async function sendFiles(composer: Composer, files: readonly PickedFile[]): Promise<void> {
  const sendable = files.filter(({ fileSize }) => !isFileOverImLimit(fileSize));
  const tooLarge = files.find((file) => !sendable.includes(file));
  if (tooLarge) showFileTooLargeToast(tooLarge.fileSize);
  let previous: Promise<unknown> = Promise.resolve();
  for (const file of await Promise.all(sendable.map(withKind))) {
    previous = sendFile(composer, file, previous).catch((error: unknown) => {
      // Any other failure stands in the list, with a way to try again.
      if (!(error instanceof BrokenPicture)) return;
      showToast({ type: 'error', text1: t('media.pictureBroken', { name: file.fileName }) });
    });
  }
}

type SendableFile = PickedFile & Pick<DocumentMedia, 'kind'>;

/** What the phone's album or camera gives, with its size, is shown in the chat whatever its format. */
function kindOf(file: PickedFile): DocumentMedia {
  if (!file.width) return classifyDocumentMedia({ ...file, name: file.fileName });
  return { kind: isImagePickerVideoAsset(file) ? 'video' : 'image', mime: file.type };
}

async function withKind(file: PickedFile): Promise<SendableFile> {
  const { kind, mime } = kindOf(file);
  if (kind === 'file') return { ...file, kind };
  return { ...(await withMediaFacts({ ...file, type: mime })), kind };
}

async function sendFile(
  composer: Composer,
  { kind, ...file }: SendableFile,
  previous: Promise<unknown>,
): Promise<unknown> {
  // Without a size there is nothing to see on it.
  if (kind === 'image' && !((file.width ?? 0) > 0)) throw new BrokenPicture(file.fileName);
  const isWhole = kind === 'image' ? refuseBroken(file) : undefined;
  const request = {
    ...beginSend(composer, 'media-send'),
    payload: { file },
    after: Promise.all([isWhole, previous]),
  };
  if (kind === 'image') return TUIChatService.sendImageMessage(request);
  if (kind === 'video') return TUIChatService.sendVideoMessage(request);
  return TUIChatService.sendFileMessage(request);
}

/** Tells whether it has gone; a failed one stands in the list. */
export async function sendRecording(composer: Composer, file: PickedFile): Promise<boolean> {
  const second = Math.max(1, Math.ceil((file.duration ?? 0) / 1000));
  const sent = TUIChatService.sendAudioMessage({
    ...beginSend(composer, 'media-send'),
    payload: { file, second },
    cloudCustomData: JSON.stringify({ vornaAudioDurationSec: second }),
  });
  return sent.then(
    () => true,
    () => false,
  );
}
