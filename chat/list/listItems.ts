import { isSystemImConversation } from '@/foundation/chat/conversationIds';
import { TYPES } from '@/platform/im/constants';
import type { ChatConversation } from '@/platform/im/models/conversations';

export type ConversationListItem =
  | { key: string; kind: 'conversation'; conversation: ChatConversation }
  | { key: 'ai-assistant-entry'; kind: 'ai' };

/** The assistant stands below pinned chats and Vorna's own notices, and above all others. */
export function buildConversationListItems(
  conversations: readonly ChatConversation[],
): ConversationListItem[] {
  const items = conversations.map((conversation): ConversationListItem => {
    return { key: conversation.conversationID, kind: 'conversation', conversation };
  });
  const firstPlain = conversations.findIndex(
    ({ isPinned, conversationID }) => !isPinned && !isSystemImConversation(conversationID),
  );
  items.splice(firstPlain < 0 ? items.length : firstPlain, 0, {
    key: 'ai-assistant-entry',
    kind: 'ai',
  });
  return items;
}

type Counted = Pick<ChatConversation, 'unreadCount' | 'markList'>;

export const hasUnread = ({ unreadCount, markList }: Counted) =>
  unreadCount > 0 || markList.includes(TYPES.CONV_MARK_TYPE_UNREAD);

/** The count on the avatar; "1" stands for a chat that the user marked unread. */
export function unreadBadge(conversation: Counted): string {
  const { unreadCount } = conversation;
  if (unreadCount > 99) return '99+';
  if (unreadCount > 0) return String(unreadCount);
  return hasUnread(conversation) ? '1' : '';
}
