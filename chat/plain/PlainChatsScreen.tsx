/*
 * Switches between two views with one flag: the conversation list, and a chat put together from
 * this folder's header and message list. The chat takes its conversation from the engine, so
 * opening one means setting the flag and telling the engine to switch.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { switchToConversation } from '@/chat/core/openingConversation';
import { Chat } from '@/chat/screen/Chat';
import { attempt } from '@/foundation/ui/attempt';
import { closeOnBack } from '@/platform/device/panels';
import { TUIConversationService } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { ChatHeader } from './ChatHeader';
import { ConversationList } from './ConversationList';
import { MessageList } from './MessageList';

/** The plain list and the plain chat on a page of their own, for the people who build with them. */
export function PlainChatsScreen() {
  const navigation = useNavigation();
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  // While the chat is open, the device's back closes it instead of leaving the page. What
  // closeOnBack returns is the effect's cleanup.
  useEffect(() => {
    if (isOpen) return closeOnBack(() => setOpen(false));
  }, [isOpen]);
  // The effect does nothing but return its cleanup, so this switch runs when the page goes away,
  // not when the chat closes.
  useEffect(() => () => void TUIConversationService.switchConversation(''), []);
  // The chat is on screen before the switch has finished, so its parts must bear having no current
  // conversation yet.
  const open = ({ conversationID }: ChatConversation) => {
    setOpen(true);
    void attempt(() => switchToConversation(conversationID), 'chatList.openFailed');
  };
  if (isOpen) {
    return <Chat navigateBack={close} header={<ChatHeader />} messageList={<MessageList />} />;
  }
  return <ConversationList onPressConversation={open} onBack={() => navigation.goBack()} />;
}
