import { useCallback, useSyncExternalStore } from 'react';
import {
  retainedBy,
  subscribeConversationRetention,
  getRetainedConversationList,
} from '@/chat/list/conversationRetention';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';

const unreadTotal = (conversations: readonly Pick<ChatConversation, 'unreadCount'>[]) =>
  conversations.reduce((sum, { unreadCount }) => sum + (Number(unreadCount) || 0), 0);

export const badgeText = (count: number) => (count > 99 ? '99+' : count > 0 ? String(count) : '');

function subscribe(onChange: () => void): () => void {
  const ends = [
    TUIStore.watch(StoreName.CONV, { conversationList: onChange }),
    subscribeConversationRetention(onChange),
  ];
  return () => ends.forEach((end) => end());
}

/** The number of unread messages in all listed chats, muted ones included; also offline. */
export function useUnreadTotal(imUserId = ''): number {
  const read = useCallback(() => {
    const listed = TUIStore.getData(StoreName.CONV, 'conversationList');
    return unreadTotal(getRetainedConversationList(listed, retainedBy(imUserId)));
  }, [imUserId]);
  return useSyncExternalStore(subscribe, read, read);
}
