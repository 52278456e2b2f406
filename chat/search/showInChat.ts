import { openConversation } from '@/chat/list/conversationActions';
import {
  getVornaMessageLocateId,
  pendingLocateMessage,
  type UnreadMessages,
} from '@/chat/messages/locateMessage';
import { clearUserProfileChatSearchReturn } from '@/foundation/people/profileLayer';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';

/** Asked before the chat opens, which counts as reading it. */
function unreadOf(conversationID: string): UnreadMessages | undefined {
  const conversations = TUIStore.getData(StoreName.CONV, 'conversationList');
  const chat = conversations.find((one) => one.conversationID === conversationID);
  if (!chat?.lastMessage || chat.unreadCount === 0) return undefined;
  return { count: chat.unreadCount, upTo: chat.lastMessage.lastSequence };
}

/** Opens the chat on this message. */
export function showInChat(message: IMMessage): void {
  const messageID = getVornaMessageLocateId(message);
  if (!messageID) return;
  const { conversationID, time, sequence } = message;
  const unread = unreadOf(conversationID);
  pendingLocateMessage.set({ conversationID, messageID, time, sequence, unread });
  clearUserProfileChatSearchReturn();
  openConversation(conversationID);
}
