import { quoteMessage } from '@/chat/composer/composers';
import { forwardMessages } from '@/chat/forward/forwarding';
import { playVoiceMessageThroughEarpiece } from '@/chat/kinds/content/voice';
import type { MessageAction } from '@/chat/kinds/messageKind';
import { whileRowWaits } from '@/foundation/chat/waitingRows';
import { attempt } from '@/foundation/ui/attempt';
import { TYPES } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { copyMessage } from './copyMessage';
import { enterMessageMultiSelectMode } from './multiSelect';
import { transcribeVoiceMessage } from './voiceToText';

/** Runs the chosen action; each one shows its own failure. */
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
      return void whileRowWaits(message.ID, () =>
        attempt(() => message.revokeMessage(), 'messageActions.recallFailed'),
      );
    case 'delete':
      return void whileRowWaits(message.ID, () =>
        attempt(() => message.deleteMessage(), 'messageActions.deleteFailed'),
      );
  }
}
