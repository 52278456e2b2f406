import { t, type TextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts';
import { writeClipboard } from '@/platform/device/clipboard';
import { TYPES, type MessageType } from '@/platform/im/constants';
import type { MessageModel } from '@/platform/im/models';

const LABELS: Partial<Record<MessageType, TextKey>> = {
  [TYPES.MSG_IMAGE]: 'Chat.IMAGE',
  [TYPES.MSG_VIDEO]: 'Chat.VIDEO',
  [TYPES.MSG_AUDIO]: 'Chat.AUDIO',
  [TYPES.MSG_FILE]: 'Chat.FILE',
};

/** A text as it is read in the chat; of anything else its kind. */
export function copyTextOf(message: MessageModel): string {
  if (message.type !== TYPES.MSG_TEXT)
    return t((LABELS[message.type] ?? 'Chat.MESSAGE') as 'Chat.MESSAGE');
  return message
    .getMessageContent()
    .text.map((piece) => (piece.name === 'text' ? piece.text : ''))
    .join('');
}

export async function copyMessage(message: MessageModel): Promise<void> {
  await writeClipboard(copyTextOf(message)).catch(() =>
    showThemedAlert({ message: t('aiAssistant.copyFailed') }),
  );
}
