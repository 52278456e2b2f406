import { useEffect, useState } from 'react';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ConversationModel } from '@/platform/im/models';

export const unreadTotal = (conversations: readonly Pick<ConversationModel, 'unreadCount'>[]) =>
  conversations.reduce((sum, { unreadCount }) => sum + (Number(unreadCount) || 0), 0);

export const badgeText = (count: number) => (count > 99 ? '99+' : count > 0 ? String(count) : '');

/** All unread messages of the signed-in user, muted chats included. */
export function useUnreadTotal(imUserId: string | undefined): number {
  const [total, setTotal] = useState(0);
  useEffect(
    () =>
      TUIStore.watch(StoreName.CONV, {
        conversationList: (conversations) => setTotal(unreadTotal(conversations ?? [])),
      }),
    [imUserId],
  );
  return total;
}
