import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { isForMentions, isSilent } from '@/platform/im/engine/conversationModel';
import type { ChatConversation } from '@/platform/im/models/conversations';
import type { PushEvents } from './push.types';

type Listeners = { [E in keyof PushEvents]: Set<(data: PushEvents[E]) => void> };
const listeners: Listeners = {
  notification_clicked: new Set(),
  message_received: new Set(),
  message_revoked: new Set(),
};

export function subscribe<E extends keyof PushEvents>(
  event: E,
  listener: (data: PushEvents[E]) => void,
): () => void {
  listeners[event].add(listener);
  return () => void listeners[event].delete(listener);
}

/** Returns whether there was a listener. */
export function emitNotificationTap(text: string): boolean {
  for (const listener of listeners.notification_clicked) listener(text);
  return listeners.notification_clicked.size > 0;
}

let isShowing = false;

/** Whether new messages show notifications. */
export const allowNotifications = (isWanted: boolean): void => void (isShowing = isWanted);

interface Notifications {
  isOutOfSight(): boolean;
  /** Shows a notification; the next message of the same chat replaces it. */
  show(conversation: ChatConversation): void;
  /** Removes the notification of a chat that was read. */
  takeAway?(conversationID: string): void;
}

/** Whether one of the newest messages mentions me. */
function isMentioned({ groupAtInfoList, lastMessage }: ChatConversation, newest: number): boolean {
  const before = (lastMessage?.lastSequence ?? 0) - newest;
  return groupAtInfoList.some(({ sequence }) => sequence > before);
}

/**
 * Notifies of new messages while the app is in the background, as long as it is still connected to the chat
 * service.
 */
export function notifyOfNewMessages({ isOutOfSight, show, takeAway }: Notifications): () => void {
  const since = Math.floor(Date.now() / 1000);
  let unread = new Map<string, number>();
  return TUIStore.watch(StoreName.CONV, {
    conversationList(list) {
      const before = unread;
      unread = new Map(list.map((one) => [one.conversationID, one.unreadCount]));
      for (const conversation of list) {
        const { conversationID, unreadCount, lastMessage, messageRemindType } = conversation;
        const known = before.get(conversationID) ?? 0;
        if (known > 0 && unreadCount === 0) takeAway?.(conversationID);
        const isNew = unreadCount > known && (lastMessage?.lastTime ?? 0) >= since;
        if (!isNew || !isOutOfSight()) continue;
        for (const listener of listeners.message_received) listener(lastMessage);
        const isLoud = isForMentions(messageRemindType)
          ? isMentioned(conversation, unreadCount - known)
          : !isSilent(conversation);
        if (isShowing && isLoud) show(conversation);
      }
    },
  });
}
