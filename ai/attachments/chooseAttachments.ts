import { Keyboard } from 'react-native';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { attempt } from '@/foundation/ui/attempt';
import { pickDocuments, pickFromAlbum } from '@/platform/media/pickers';
import type { PickedFile } from '@/platform/media/pickers.types';
import { AI_CHAT_IMAGE } from './attachmentRules';
import type { createPendingAttachments } from './createPendingAttachments';

/** Lets the user choose files for the next question. */
export function chooseAttachments(pending: ReturnType<typeof createPendingAttachments>): void {
  Keyboard.dismiss();
  const choose = async (pick: (most: number) => Promise<PickedFile[]>) => {
    const most = Math.max(1, pending.room());
    const files = await attempt(() => pick(most), 'aiAssistant.attachmentPickFailed');
    if (files?.length) pending.addAiChatAttachments(files);
  };
  const album = (most: number) => pickFromAlbum({ kinds: ['image'], most, smaller: AI_CHAT_IMAGE });
  showThemedAlert({
    title: t('aiAssistant.attach'),
    buttons: [
      { text: t('aiAssistant.attachAlbum'), onPress: () => void choose(album) },
      { text: t('aiAssistant.attachFile'), onPress: () => void choose(pickDocuments) },
      { text: t('aiAssistant.newChatCancel'), style: 'cancel' },
    ],
  });
}
