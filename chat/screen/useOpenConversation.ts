import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { waitForIMChat } from '@/chat/session/imSession';
import { openingConversationID, switchToConversation } from '@/chat/core/openingConversation';
import { readCurrentConversationID } from '@/chat/history/paging';
import { resolveConversationSendBlockReason } from '@/chat/sending/sendChecks';
import { clearChatSendGuardNotice, showChatSendGuardNotice } from '@/chat/sending/sendGuardNotice';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { StoreName } from '@/platform/im/constants';
import { TUIConversationService, TUIStore } from '@/platform/im/engine';

const newestCheck = latestOnly();

/** Looks whether anything can be sent here, before the user has written it. */
async function refreshSendBlock(conversationID: string): Promise<void> {
  const isNewest = newestCheck.begin();
  if (!conversationID) return;
  const chat = await waitForIMChat({ retries: 20 });
  const reason = await resolveConversationSendBlockReason(chat, conversationID);
  if (!isNewest() || readCurrentConversationID() !== conversationID) return;
  if (reason) showChatSendGuardNotice(reason, conversationID);
  else clearChatSendGuardNotice(conversationID);
}

/** Closes it unless another one has taken its place, or is about to. */
function closeConversation(conversationID: string): void {
  if (!conversationID || readCurrentConversationID() !== conversationID) return;
  const next = openingConversationID() || conversationID;
  if (next === conversationID) void TUIConversationService.switchConversation('');
}

/** Keeps the engine's open conversation in step with what is on screen. */
export function useOpenConversation(): void {
  const navigation = useNavigation();
  /** What was open here when another page came above it. */
  const covered = useRef('');

  useEffect(() => {
    let listed = '';
    const end = TUIStore.watch(StoreName.CONV, {
      currentConversationID: (id) => void refreshSendBlock(id),
      // A group that is left or disbanded while it is open goes from the list first.
      conversationList(list) {
        const id = readCurrentConversationID();
        const isListed = list.some(({ conversationID }) => conversationID === id);
        if (!isListed && listed === id) void refreshSendBlock(id);
        listed = isListed ? id : '';
      },
    });
    return () => {
      end();
      closeConversation(covered.current);
    };
  }, []);

  useFocusEffect(
    useCallback(() => {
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
