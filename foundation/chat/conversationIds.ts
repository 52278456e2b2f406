import { SYSTEM_IM_USER_ID } from '@/foundation/ui/people/systemAccount';
import { toConversationID } from '@/platform/im/conversationIds';

/** The id of the conversation with a person or a group; "" without one. */
export function buildChatConversationID(id: string, type: 'group' | 'c2c'): string {
  const peer = id.trim();
  return peer && toConversationID(peer, type === 'group');
}

/** The conversation in which Vorna itself writes to the user. */
export const isSystemImConversation = (conversationID: string | null | undefined): boolean =>
  conversationID?.trim() === toConversationID(SYSTEM_IM_USER_ID, false);
