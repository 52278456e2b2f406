import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useChatContext } from '@/chat/core/ChatContext';
import { provideHostHooks } from '@/foundation/navigation/hostHooks';
import { MessageListWithAvatarClick } from '@/chat/messages/MessageListWithAvatarClick';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { isGroupConversation, peerOf } from '@/platform/im/conversationIds';
import { AnnouncementBar } from './AnnouncementBar';
import { Chat } from './Chat';
import { ChatHeaderWithAvatarClick } from './ChatHeaderWithAvatarClick';
import { NoticesBanner } from './NoticesBanner';
import { SendGuardBanner } from './SendGuardBanner';
import { useOpenConversation } from './useOpenConversation';

/** The page of the open chat. Its conversation is made current before it opens. */
export function ChatScreen() {
  const navigation = useNavigation();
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
    <Chat
      navigateBack={back}
      navigateToChatSetting={() => navigation.navigate('ChatSetting')}
      header={
        <>
          <ChatHeaderWithAvatarClick />
          <OpenBanner />
        </>
      }
      messageList={<MessageListWithAvatarClick />}
    />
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
