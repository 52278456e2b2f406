import type { ChatConversation } from '@/platform/im/models/conversations';
import { askPermission, hasPermission } from '@/platform/notifications/permission';
import {
  allowNotifications,
  emitNotificationTap,
  notifyOfNewMessages,
  subscribe,
} from './messageNotifications';
import type { PushService } from './push.types';

/** The latest notification of each chat. Browsers keep them when the page has no more use for them. */
const shown = new Map<string, Notification>();

function takeAway(conversationID: string): void {
  shown.get(conversationID)?.close();
  shown.delete(conversationID);
}

function show(conversation: ChatConversation): void {
  if (Notification.permission !== 'granted') return;
  const { conversationID } = conversation;
  const notification = new Notification(conversation.getShowName(), {
    body: conversation.getLastMessage('text'),
    icon: conversation.getAvatar() || undefined,
    tag: conversationID,
  });
  shown.set(conversationID, notification);
  notification.onclick = () => {
    window.focus();
    takeAway(conversationID);
    emitNotificationTap(JSON.stringify({ conversationID }));
  };
}

let registrationID = '';
let stopFollowing = () => {};

const service: PushService = {
  hasPermission,
  askPermission,
  setRegistrationID: async (id) => void (registrationID = id),
  async register() {
    stopFollowing();
    const isOutOfSight = () => document.visibilityState === 'hidden';
    stopFollowing = notifyOfNewMessages({ isOutOfSight, show, takeAway });
  },
  getRegistrationID: async () => registrationID,
  async unregister() {
    stopFollowing();
    stopFollowing = () => {};
    registrationID = '';
    // The next user must neither read nor open them.
    for (const conversationID of shown.keys()) takeAway(conversationID);
  },
  bringsCalls: false,
  showMessages: allowNotifications,
  // Notifications are shown only while the window is out of sight.
  stayQuietInForeground: () => {},
  getLaunchText: async () => '',
  subscribe,
};

/** Undefined in browsers that show no notifications. */
export function getPushService(): PushService | undefined {
  return 'Notification' in globalThis ? service : undefined;
}
