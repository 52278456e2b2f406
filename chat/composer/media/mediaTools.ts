/*
 * Offers the album, the camera and the file picker as tools of the composer. Each tool hands its
 * own picker and failure text to one shared function, which lets a single picker open at a time,
 * ties the result to the account that asked for it and passes the files on to be sent.
 */
import album from '@/assets/composer/album.svg';
import camera from '@/assets/composer/camera.svg';
import document from '@/assets/composer/file.svg';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { forSameAccount } from '@/foundation/session/perAccount';
import { attempt } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { pickDocuments, pickFromAlbum } from '@/platform/media/pickers';
import type { PickedFile } from '@/platform/media/pickers.types';
import { composerOf } from '@/chat/composer/composers';
import type { ComposerTool, ToolTarget } from '@/chat/composer/panels/tools.types';
import { DRAWABLE, takePhotoFor } from './leftPhoto';
import { sendFiles } from './sendMedia';

/**
 * Shared by all three tools, so an open camera also blocks the album.
 */
let isPickerOpen = false;

/** Pickers of the system don't stack: while one is open, another tap does nothing. */
async function pickAndSend(
  { conversationID }: ToolTarget,
  pick: () => Promise<PickedFile[] | 'refused'>,
  failure: PlainTextKey,
): Promise<void> {
  if (isPickerOpen) return;
  isPickerOpen = true;
  // The flag falls when the picker itself settles, even by failing, and doesn't wait for the
  // sending: the next files can be picked while the first are still on their way.
  const pickOnce = () => pick().finally(() => (isPickerOpen = false));
  await attempt(async () => {
    // Large pictures take a while to prepare. Whoever signs in meanwhile must not send them.
    const files = await forSameAccount(pickOnce);
    if (files === 'refused') showToast({ type: 'error', text1: t('media.needsCamera') });
    else await sendFiles(composerOf(conversationID), files);
  }, failure);
}

export const mediaTools: readonly ComposerTool[] = [
  {
    name: 'album',
    place: 10,
    picture: album,
    label: 'Chat.ALBUM',
    use: (target) =>
      void pickAndSend(
        target,
        () => pickFromAlbum({ kinds: ['image', 'video'], smaller: DRAWABLE }),
        'media.albumFailed',
      ),
  },
  {
    name: 'camera',
    place: 20,
    picture: camera,
    label: 'Chat.TAKE_PHOTO',
    // The camera goes through takePhotoFor, which notes the conversation first, so that a photo
    // can still be offered if the app is closed meanwhile.
    use: (target) =>
      void pickAndSend(target, () => takePhotoFor(target.conversationID), 'media.cameraFailed'),
  },
  {
    name: 'file',
    place: 40,
    picture: document,
    label: 'Chat.SELECT_FILE',
    use: (target) => void pickAndSend(target, () => pickDocuments(), 'media.fileFailed'),
  },
];
