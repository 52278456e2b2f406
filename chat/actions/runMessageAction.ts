import { quoteMessage } from '@/chat/composer/composers';
import { forwardMessages } from '@/chat/forward/forwarding';
import { playVoiceMessageThroughEarpiece } from '@/chat/kinds/content/voice';
import type { MessageAction } from '@/chat/kinds/messageKind';
import { whileRowWaits } from '@/foundation/chat/waitingRows';
import { errorText } from '@/foundation/errors/errorText';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TYPES } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { copyMessage } from './copyMessage';
import { enterMessageMultiSelectMode } from './multiSelect';
import { transcribeVoiceMessage } from './voiceToText';

async function recallMessage(message: ChatMessage): Promise<void> {
  try {
    await message.revokeMessage();
  } catch (error) {
    console.warn('[chat] message not recalled', error);
    showToast({ type: 'error', text1: errorText(error, 'messageActions.recallFailed') });
  }
}

async function deleteMessage(message: ChatMessage): Promise<void> {
  try {
    await message.deleteMessage();
  } catch (error) {
    console.warn('[chat] message not deleted', error);
    showToast({ type: 'error', text1: errorText(error, 'messageActions.deleteFailed') });
  }
}

/** Does what the user chose for a message; every action tells its own failure. */
export function runMessageAction(action: MessageAction, message: ChatMessage): void {
  switch (action) {
    case 'copy':
      return void copyMessage(message);
    case 'forward':
      return forwardMessages([message]);
    case 'quote':
      return quoteMessage(message);
    case 'multiSelect':
      return enterMessageMultiSelectMode(message);
    case 'audioToText':
      return void transcribeVoiceMessage(message);
    case 'audioEarpiece':
      return message.type === TYPES.MSG_AUDIO
        ? playVoiceMessageThroughEarpiece(message)
        : undefined;
    case 'recall':
      return void whileRowWaits(message.ID, () => recallMessage(message));
    case 'delete':
      return void whileRowWaits(message.ID, () => deleteMessage(message));
  }
}
