import {
  classifyDocumentMedia,
  isImagePickerVideoAsset,
  type DocumentMedia,
} from '@/chat/files/pickedMedia';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { t } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { sizeOfFile } from '@/platform/files/openFile';
import { MOST_POINTS } from '@/platform/im/constants';
import { TUIChatService } from '@/platform/im/engine';
import { isWholePicture, withMediaFacts } from '@/platform/media/pickers';
import type { PickedFile } from '@/platform/media/pickers.types';
import { beginSend } from '@/chat/composer/beginSend';
import type { Composer } from '@/chat/composer/composer';

/** Dozens of videos that are opened together would not fit into a phone's memory. */
const MOST_AT_ONCE = 9;
/** Bytes. */
const IM_MAX_FILE_BYTES = 100 * 1024 * 1024;

const isFileOverImLimit = (size: number): boolean =>
  Number.isFinite(size) && size > IM_MAX_FILE_BYTES;

const tooLarge = (size: number): string =>
  t('media.tooLargeBy', { size: (size / 1024 / 1024).toFixed(1) });

/** A file that can't be sent; the text names it. */
class UnsendableFile extends Error {
  override name = 'UnsendableFile';
  constructor(readonly text: 'media.pictureBroken' | 'media.fileEmpty') {
    super(text);
  }
}

async function refuseBroken(file: PickedFile): Promise<void> {
  if (!(await isWholePicture(file.uri))) throw new UnsendableFile('media.pictureBroken');
}

/** A phone may not know the size of a picked file, and says 0. */
const isEmptyFile = async ({ fileSize, uri }: PickedFile): Promise<boolean> =>
  fileSize === 0 && (await sizeOfFile(uri).catch(() => undefined)) === 0;

/** Sends files in the order in which they were chosen; each stands in the list at once. */
export async function sendFiles(composer: Composer, files: readonly PickedFile[]): Promise<void> {
  // A toast takes the place of the one before: the last one names every file that stays behind.
  const refused: string[] = [];
  const refuse = (reason: string) => {
    refused.push(reason);
    showToast({ type: 'error', text1: refused.join('\n') });
  };
  const isTooLarge = ({ fileSize }: PickedFile) => isFileOverImLimit(fileSize);
  for (const { fileName, fileSize } of files.filter(isTooLarge)) {
    refuse((files.length > 1 ? `${fileName}: ` : '') + tooLarge(fileSize));
  }
  const sendable = files.filter((file) => !isTooLarge(file));
  const me = myId();
  const known: SendableFile[] = [];
  while (known.length < sendable.length) {
    const next = sendable.slice(known.length, known.length + MOST_AT_ONCE);
    known.push(...(await Promise.all(next.map(withKind))));
  }
  // Preparing a large video takes time: the user may have signed out by then.
  if (myId() !== me) return;
  // Each is unpacked whole to look for damage.
  const inTurn = serialQueue();
  let previous: Promise<unknown> = Promise.resolve();
  for (const file of known) {
    previous = sendFile(composer, file, previous, inTurn).catch((error: unknown) => {
      // Any other failure stands in the list, with a way to try again.
      if (error instanceof UnsendableFile) refuse(t(error.text, { name: file.fileName }));
    });
  }
}

type SendableFile = PickedFile & { kind: DocumentMedia['kind'] | 'empty' };

/** Files with a width come from the phone's album or camera, and are shown in the chat whatever their format. */
function kindOf(file: PickedFile): DocumentMedia {
  if (!file.width) return classifyDocumentMedia({ ...file, name: file.fileName });
  return { kind: isImagePickerVideoAsset(file) ? 'video' : 'image', mime: file.type };
}

async function withKind(file: PickedFile): Promise<SendableFile> {
  if (await isEmptyFile(file)) return { ...file, kind: 'empty' };
  const { kind, mime } = kindOf(file);
  if (kind === 'file') return { ...file, kind };
  const known = await withMediaFacts({ ...file, type: mime });
  // Huge pictures are sent as files: drawn in the chat they would take too much memory.
  const isHuge = (known.width ?? 0) * (known.height ?? 0) > MOST_POINTS;
  return { ...known, kind: isHuge ? 'file' : kind };
}

async function sendFile(
  composer: Composer,
  { kind, ...file }: SendableFile,
  previous: Promise<unknown>,
  inTurn: ReturnType<typeof serialQueue>,
): Promise<unknown> {
  if (kind === 'empty') throw new UnsendableFile('media.fileEmpty');
  // A picture without a size can't be drawn.
  if (kind === 'image' && !((file.width ?? 0) > 0)) throw new UnsendableFile('media.pictureBroken');
  const isWhole = kind === 'image' ? inTurn(() => refuseBroken(file)) : undefined;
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
