import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ConversationModel } from '@/platform/im/models';
import { askPermission, hasPermission } from '@/platform/notifications/permission';
import type { PushEvents, PushService } from './push.types';

type Listeners = { [E in keyof PushEvents]: Set<(data: PushEvents[E]) => void> };
const listeners: Listeners = {
  notification_clicked: new Set(),
  message_received: new Set(),
  message_revoked: new Set(),
};

function notify(conversation: ConversationModel): void {
  const { conversationID, messageRemindType, lastMessage } = conversation;
  for (const listener of listeners.message_received) listener(lastMessage);
  const isWelcome = messageRemindType === TYPES.MSG_REMIND_ACPT_AND_NOTE;
  if (!isWelcome || Notification.permission !== 'granted') return;
  const notification = new Notification(conversation.getShowName(), {
    body: conversation.getLastMessage('text'),
    icon: conversation.getAvatar() || undefined,
    // The next message of the same chat takes this one's place.
    tag: conversationID,
  });
  notification.onclick = () => {
    window.focus();
    notification.close();
    const text = JSON.stringify({ conversationID });
    for (const listener of listeners.notification_clicked) listener(text);
  };
}

/** A window in the background still has its line to the chat service: that line is its push. */
function listen(): () => void {
  const since = Math.floor(Date.now() / 1000);
  let unread = new Map<string, number>();
  return TUIStore.watch(StoreName.CONV, {
    conversationList(list) {
      const news = list.filter(
        ({ conversationID, unreadCount, lastMessage }) =>
          unreadCount > (unread.get(conversationID) ?? 0) && (lastMessage?.lastTime ?? 0) >= since,
      );
      unread = new Map(list.map((one) => [one.conversationID, one.unreadCount]));
      if (document.visibilityState === 'hidden') news.forEach(notify);
    },
  });
}

let registrationID = '';
let stopListening = () => {};

const service: PushService = {
  hasPermission,
  askPermission,
  setRegistrationID: async (id) => void (registrationID = id),
  async register() {
    stopListening();
    stopListening = listen();
  },
  getRegistrationID: async () => registrationID,
  async unregister() {
    stopListening();
    stopListening = () => {};
    registrationID = '';
  },
  // Notifications are shown only while the window is out of sight.
  stayQuietInForeground: () => {},
  getLaunchText: async () => '',
  subscribe(event, listener) {
    listeners[event].add(listener);
    return () => void listeners[event].delete(listener);
  },
};

/** Undefined in browsers that show no notifications. */
export function getPushService(): PushService | undefined {
  return 'Notification' in globalThis ? service : undefined;
}
