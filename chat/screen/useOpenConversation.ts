import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { openingConversationID, switchToConversation } from '@/chat/core/openingConversation';
import { readCurrentConversationID } from '@/chat/history/currentConversation';
import { watchSendBlock, checkSendBlock } from '@/chat/sending/sendBlock';
import { TUIConversationService } from '@/platform/im/engine';

/** Closes a conversation, unless another one was opened or is being opened. */
function closeConversation(conversationID: string): void {
  if (!conversationID || readCurrentConversationID() !== conversationID) return;
  const next = openingConversationID() || conversationID;
  if (next === conversationID) void TUIConversationService.switchConversation('');
}

/** Keeps the engine's open conversation in step with the page on screen. */
export function useOpenConversation(): void {
  const navigation = useNavigation();
  /** The conversation that was open here when another page came above it. */
  const covered = useRef('');

  useEffect(() => {
    const end = watchSendBlock();
    return () => {
      end();
      closeConversation(covered.current);
    };
  }, []);

  useFocusEffect(
    useCallback(() => {
      void checkSendBlock();
      if (covered.current && !readCurrentConversationID() && !openingConversationID()) {
        switchToConversation(covered.current).catch((error: unknown) =>
          console.warn('[chat] conversation not opened again', error),
        );
      }
      return () => {
        const leaving = readCurrentConversationID();
        covered.current = leaving;
        // A page of this chat above it keeps the conversation open; anything else closes it.
        requestAnimationFrame(() =>
          requestAnimationFrame(() => {
            const state = navigation.getState();
            const top = state?.routes[state.index]?.name ?? 'Chat';
            if (top === 'Chat') closeConversation(leaving);
          }),
        );
      };
    }, [navigation]),
  );
}
