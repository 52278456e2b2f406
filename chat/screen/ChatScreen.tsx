import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { MessageActions } from '@/chat/actions/MessageActions';
import { MessageInput } from '@/chat/composer/MessageInput';
import { MentionPicker } from '@/chat/composer/mentions/MentionPicker';
import { ChatProvider, useChatContext } from '@/chat/core/ChatContext';
import { provideHostHooks } from '@/foundation/navigation/hostHooks';
import { ForwardSelector } from '@/chat/forward/ForwardSelector';
import { MessageListWithAvatarClick } from '@/chat/messages/MessageListWithAvatarClick';
import { useChatUIColors } from '@/chat/core/chatColors';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { isGroupConversation, peerOf } from '@/platform/im/conversationIds';
import { AnnouncementBar } from './AnnouncementBar';
import { ChatHeaderWithAvatarClick } from './ChatHeaderWithAvatarClick';
import { NoticesBanner } from './NoticesBanner';
import { SendGuardBanner } from './SendGuardBanner';
import { useOpenConversation } from './useOpenConversation';

/** The page of the open chat. Its conversation is made current before it opens. */
export function ChatScreen() {
  const navigation = useNavigation();
  const colors = useChatUIColors();
  const { bottom } = useAppSafeAreaInsets();
  useOpenConversation();
  useEffect(
    () =>
      provideHostHooks({
        __onChatSearch: (conversationID) => navigation.navigate('ChatSearch', { conversationID }),
      }),
    [navigation],
  );
  const back = () => {
    if (navigation.canGoBack()) navigation.goBack();
    else navigation.getParent()?.goBack();
  };
  return (
    <ChatProvider
      navigateBack={back}
      navigateToChatSetting={() => navigation.navigate('ChatSetting')}
    >
      <View style={[styles.fill, { backgroundColor: colors.surface }]}>
        <KeyboardAvoider spare={bottom}>
          <ChatHeaderWithAvatarClick />
          <OpenBanner />
          <View style={styles.fill}>
            <MessageListWithAvatarClick />
            <MentionPicker />
          </View>
          <MessageInput />
          <MessageActions />
          <ForwardSelector />
        </KeyboardAvoider>
      </View>
    </ChatProvider>
  );
}

function OpenBanner() {
  const id = useChatContext((chat) => chat.currentConversation?.conversationID);
  if (!id) return null;
  return (
    <>
      <SendGuardBanner key={id} conversationID={id} />
      {isSystemImAccount(id) && <NoticesBanner />}
      {isGroupConversation(id) && <AnnouncementBar key={`notice ${id}`} groupID={peerOf(id)} />}
    </>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
