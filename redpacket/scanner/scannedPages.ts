import { readCurrentConversationID } from '@/chat/history/currentConversation';
import { withIMAction } from '@/foundation/chat/chatClient';
import type { MessagePage } from '@/platform/im/client/chat.types';
import { StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';

export const isOpenConversation = (conversationID: string): boolean =>
  readCurrentConversationID() === conversationID;

/** A page of the history, the newest one without a cursor; the lists on the screen don't change. */
export async function fetchConversationMessagePage(
  conversationID: string,
  nextReqMessageID?: string,
  count?: number,
): Promise<MessagePage> {
  const { data } = await withIMAction({
    actionName: 'look-for-cards',
    run: (chat) => chat.getMessageList({ conversationID, nextReqMessageID, count }),
  });
  return data;
}

/**
 * Whether the open chat has missed this message. What lies further back than the chat has read comes with its page when
 * the user scrolls there: alone it would stand beside messages of another time.
 */
export const lacksMessage = ({
  ID,
  conversationID,
  sequence = 0,
}: Pick<IMMessage, 'ID' | 'conversationID' | 'sequence'>): boolean =>
  isOpenConversation(conversationID) &&
  TUIStore.getMessageModel(ID) === undefined &&
  sequence >= Number(TUIStore.getData(StoreName.CHAT, 'historyCursor'));

/** Puts a message in its place in the open chat, if that has missed it. */
export function bringIntoOpenChat(message: IMMessage): void {
  if (lacksMessage(message)) TUIChatService.show([message]);
}
