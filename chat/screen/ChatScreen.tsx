import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet } from 'react-native';
import { Composer } from '@/chat/composer/Composer';
import { ChatProvider, useChatContext } from '@/chat/core/ChatContext';
import { waitForIMChat } from '@/chat/core/imSession';
import { readCurrentConversationID } from '@/chat/core/paging';
import { resolveConversationSendBlockReason } from '@/chat/core/sendChecks';
import { clearChatSendGuardNotice, showChatSendGuardNotice } from '@/chat/core/sendGuardNotice';
import { MessageList } from '@/chat/messages/MessageList';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { createStore } from '@/foundation/flow/store';
import { useChatUIColors } from '@/foundation/theme/chatColors';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIConversationService, TUIStore } from '@/platform/im/engine';
import { AnnouncementBar } from './AnnouncementBar';
import { ChatHeader } from './ChatHeader';
import { SendGuardBanner } from './SendGuardBanner';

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

/** Closes it unless another one has taken its place. */
function closeConversation(conversationID: string): void {
  if (!conversationID || readCurrentConversationID() !== conversationID) return;
  void TUIConversationService.switchConversation('');
}

/** Keeps the engine's open conversation in step with what is on screen. */
function useOpenConversation() {
  const navigation = useNavigation();
  const [open] = useState(() => createStore(''));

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
      closeConversation(open.get());
    };
  }, [open]);

  useFocusEffect(
    useCallback(() => {
      const target = readCurrentConversationID() || open.get();
      if (target && target !== readCurrentConversationID()) {
        TUIConversationService.switchConversation(target).catch((error: unknown) =>
          console.warn('[chat] conversation not opened again', error),
        );
      }
      return () => {
        const leaving = readCurrentConversationID();
        if (leaving) open.set(leaving);
        // A page of this chat above it keeps the conversation open; anything else closes it.
        requestAnimationFrame(() =>
          requestAnimationFrame(() => {
            const state = navigation.getState();
            if (state?.routes[state.index]?.name === 'Chat') closeConversation(leaving);
          }),
        );
      };
    }, [navigation, open]),
  );
}

/** The open chat. Whoever opens it has made its conversation current before. */
export function ChatScreen() {
  const navigation = useNavigation();
  const colors = useChatUIColors();
  useOpenConversation();
  const back = () => {
    if (navigation.canGoBack()) navigation.goBack();
    else navigation.getParent()?.goBack();
  };
  return (
    <ChatProvider
      navigateBack={back}
      navigateToChatSetting={() => navigation.navigate('ChatSetting')}
    >
      <KeyboardAvoidingView
        behavior="padding"
        style={[styles.fill, { backgroundColor: colors.surface }]}
      >
        <ChatHeader />
        <OpenBanner />
        <MessageList />
        <Composer />
      </KeyboardAvoidingView>
    </ChatProvider>
  );
}

function OpenBanner() {
  const id = useChatContext((chat) => chat.currentConversation?.conversationID);
  if (!id) return null;
  return (
    <>
      <SendGuardBanner key={id} conversationID={id} />
      {id.startsWith(TYPES.CONV_GROUP) && (
        <AnnouncementBar key={`notice ${id}`} groupID={id.slice(TYPES.CONV_GROUP.length)} />
      )}
    </>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
