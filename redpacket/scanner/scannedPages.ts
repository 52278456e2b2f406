import {
  alignCurrentConversationLatest,
  readCurrentConversationID,
} from '@/chat/history/currentConversation';
import { withIMAction } from '@/foundation/chat/chatClient';
import type { MessagePage } from '@/platform/im/client/chat.types';
import { StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';

export const isOpenConversation = (conversationID: string): boolean =>
  readCurrentConversationID() === conversationID;

/** A page of the history, read beside the lists that are on the screen. */
export async function fetchConversationMessagePage(
  conversationID: string,
  nextReqMessageID?: string,
): Promise<MessagePage> {
  const { data } = await withIMAction({
    actionName: 'look-for-cards',
    run: (chat) => chat.getMessageList({ conversationID, nextReqMessageID }),
  });
  return data;
}

/** An open chat reads its newest page itself: whatever it has missed stands in its place then. */
export async function fetchNewestMessages(conversationID: string): Promise<MessagePage> {
  if (isOpenConversation(conversationID)) {
    await alignCurrentConversationLatest(conversationID);
    const messages = TUIChatService.newest(conversationID, Infinity);
    if (messages && isOpenConversation(conversationID)) {
      return {
        messageList: [...messages],
        nextReqMessageID: TUIStore.getData(StoreName.CHAT, 'historyCursor'),
        isCompleted: TUIStore.getData(StoreName.CHAT, 'isCompleted'),
      };
    }
  }
  return fetchConversationMessagePage(conversationID);
}
