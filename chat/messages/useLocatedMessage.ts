import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { useChatContext } from '@/chat/core/ChatContext';
import { readCurrentConversationID } from '@/chat/history/currentConversation';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { MessageListController } from './listController';
import { pendingLocateMessage, type PendingLocateMessage } from './locateMessage';
import { getMessageRenderKey } from './presentation';

const PATIENCE_MS = 12_000;

/** The row of a message, which the engine loads with all that lies before it. */
async function findRow(wanted: PendingLocateMessage): Promise<string | undefined> {
  const { conversationID, messageID: ID, sequence, time } = wanted;
  try {
    const source = { conversationID, ID, sequence, time };
    await withTimeout(TUIChatService.locate(source), PATIENCE_MS);
  } catch (error) {
    console.warn('[chat] far message not reached', error);
  }
  const message = TUIStore.getMessageModel(ID);
  if (!message && readCurrentConversationID() === conversationID) {
    showToast({ type: 'info', text1: t('Chat.UNABLE_TO_QUOTED_MESSAGE') });
  }
  return message && getMessageRenderKey(message);
}

/** Scrolls to the message that a search result or a quote points to, as soon as the list is visible. */
export function useLocatedMessage(
  conversationID: string,
  control: MessageListController<ChatMessage>,
  isRevealed: boolean,
  jump: (key: string) => Promise<void>,
): void {
  const setHightedMessageID = useChatContext((chat) => chat.setHightedMessageID);
  useFocusEffect(
    useCallback(() => {
      if (!isRevealed) return undefined;
      const locatePendingMessage = () => {
        const wanted = pendingLocateMessage.get();
        if (wanted?.conversationID !== conversationID) return;
        pendingLocateMessage.set(null);
        void control
          .locate(() => findRow(wanted), jump)
          .then((isThere) => {
            if (isThere && wanted.highlight !== false) setHightedMessageID(wanted.messageID);
          });
      };
      locatePendingMessage();
      return pendingLocateMessage.subscribe(locatePendingMessage);
    }, [conversationID, control, isRevealed, jump, setHightedMessageID]),
  );
}
