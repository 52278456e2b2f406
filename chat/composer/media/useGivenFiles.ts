/*
 * Listens for files given to the page while a composer is mounted and asks before sending them.
 * The question shows the name of the conversation, and either the one file's name or the number of
 * files.
 */
import { useEffect } from 'react';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { TUIStore } from '@/platform/im/engine';
import { onFilesGiven } from '@/platform/media/givenFiles';
import type { Composer } from '@/chat/composer/composer';
import { sendFiles } from './sendMedia';

/** Sends pasted or dropped files to the conversation on screen, once the user has confirmed. */
export function useGivenFiles(composer: Composer): void {
  // What onFilesGiven returns becomes the effect's cleanup, so a change of composer ends the old
  // subscription before the new one starts.
  useEffect(
    () =>
      onFilesGiven((files) => {
        // The send button uses this same composer, so the files go where the title said.
        const { conversationID } = composer;
        const name = TUIStore.getConversationModel(conversationID)?.getShowName() ?? '';
        const [first] = files;
        showThemedAlert({
          title: t('media.sendHere', { name }),
          message:
            files.length === 1 && first
              ? first.fileName
              : t('media.sendMany', { count: files.length }),
          buttons: [
            { text: t('common.cancel'), style: 'cancel' },
            { text: t('Chat.SEND'), onPress: () => void sendFiles(composer, files) },
          ],
        });
      }),
    [composer],
  );
}
