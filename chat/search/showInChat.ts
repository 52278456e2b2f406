import { openConversation } from '@/chat/list/conversationActions';
import { getVornaMessageLocateId, pendingLocateMessage } from '@/chat/messages/locateMessage';
import { clearUserProfileChatSearchReturn } from '@/foundation/people/profileLayer';
import type { IMMessage } from '@/platform/im/models/messages';

/** Opens the chat on this message. */
export function showInChat(message: IMMessage): void {
  const messageID = getVornaMessageLocateId(message);
  if (!messageID) return;
  const { conversationID, time, sequence } = message;
  pendingLocateMessage.set({ conversationID, messageID, time, sequence });
  clearUserProfileChatSearchReturn();
  openConversation(conversationID);
}
