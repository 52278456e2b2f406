import * as z from 'zod/mini';
import { t } from '@/foundation/i18n/texts';
import { count, filledText, text } from '@/foundation/schemas/schemas';
import { myId, whileSignedIn } from '@/foundation/session/perAccount';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { MOST_POINTS } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { findLeftPhoto, takeWithCamera } from '@/platform/media/pickers';
import type { PickedFile } from '@/platform/media/pickers.types';
import { composerOf } from '@/chat/composer/composers';
import { sendFiles } from './sendMedia';

/** Photos stay as they are unless they are too large for a chat to draw. */
export const DRAWABLE = { points: 0.99 * MOST_POINTS, quality: 0.9 };

/** The chat for which the camera is open, stored since a phone may close the app meanwhile. */
const photoUnderWay = accountRecord(
  'vorna_photo_under_way',
  recordBy(z.object({ conversationID: filledText, name: text, since: count })),
);

export async function takePhotoFor(conversationID: string): Promise<PickedFile[] | 'refused'> {
  const name = TUIStore.getConversationModel(conversationID)?.getShowName() ?? '';
  const note = photoUnderWay(myId() ?? '');
  // A full device can still take photos.
  const noNote = (error: unknown) => console.warn('[media] camera not noted', error);
  await note.write({ conversationID, name, since: Date.now() }).catch(noNote);
  try {
    return await takeWithCamera('image', { smaller: DRAWABLE });
  } finally {
    await note.remove().catch(noNote);
  }
}

async function askToSendLeftPhoto(me: string, isHere: () => boolean): Promise<void> {
  const note = photoUnderWay(me);
  const left = await note.read();
  if (!left) return;
  await note.remove();
  const photo = await findLeftPhoto(left.since, DRAWABLE);
  if (!photo || !isHere()) return;
  const send = () => void sendFiles(composerOf(left.conversationID), [photo]);
  showThemedAlert({
    title: t('media.sendHere', { name: left.name }),
    message: t('media.photoLeft'),
    buttons: [
      { text: t('common.cancel'), style: 'cancel' },
      { text: t('Chat.SEND'), onPress: send },
    ],
  });
}

/** Asks at the start whether a photo that was taken before the app was closed shall still be sent. */
export function offerLeftPhoto(): undefined {
  const me = myId();
  if (!me) return;
  askToSendLeftPhoto(me, whileSignedIn()).catch((error: unknown) =>
    console.warn('[media] photo not found', error),
  );
}
