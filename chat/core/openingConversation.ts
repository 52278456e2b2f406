import { readChatStoreMessageList } from '@/chat/history/currentConversation';
import { retainConversationList, retainedBy } from '@/chat/list/conversationRetention';
import { showKeptMessages } from '@/chat/history/keptMessages';
import { myId } from '@/foundation/session/perAccount';
import { StoreName } from '@/platform/im/constants';
import { TUIConversationService, TUIStore } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';

let opening = '';

/** The conversation that is being opened; the profile of a new one is loaded first. */
export const openingConversationID = (): string => opening;

/** Offline, the row of a chat is the stored one: its unread count is cleared once the messages are shown. */
function countAsRead(me: string, kept: ChatConversation | undefined): void {
  const isShown = kept && TUIStore.getData(StoreName.CONV, 'currentConversation') === kept;
  if (!isShown || kept.unreadCount === 0 || readChatStoreMessageList().length === 0) return;
  retainConversationList(me, [TUIStore.conversationOf({ ...kept, unreadCount: 0 })]);
}

/** Makes it the chat engine's open conversation. */
export async function switchToConversation(conversationID: string): Promise<void> {
  opening = conversationID;
  try {
    showKeptMessages(conversationID);
    const me = myId() ?? '';
    const kept = retainedBy(me).get(conversationID);
    const switching = TUIConversationService.switchConversation(conversationID, kept);
    countAsRead(me, kept);
    await switching;
  } finally {
    if (opening === conversationID) opening = '';
  }
}
