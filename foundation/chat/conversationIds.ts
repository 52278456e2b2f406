import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { TYPES } from '@/platform/im/constants';

/** The id of the conversation with a person or a group; "" without one. */
export function buildChatConversationID(id: string, type: 'group' | 'c2c'): string {
  const peer = id.trim();
  return peer && `${type === 'group' ? TYPES.CONV_GROUP : TYPES.CONV_C2C}${peer}`;
}

/** The conversation in which Vorna itself writes to the user. */
export function isSystemImConversation(conversationID: string | null | undefined): boolean {
  const id = conversationID?.trim() ?? '';
  return id.startsWith(TYPES.CONV_C2C) && isSystemImAccount(id.slice(TYPES.CONV_C2C.length));
}
