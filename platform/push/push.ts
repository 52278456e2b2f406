import {
  addNotificationResponseReceivedListener,
  addPushTokenListener,
  clearLastNotificationResponse,
  dismissNotificationAsync,
  getDevicePushTokenAsync,
  getLastNotificationResponse,
  getPresentedNotificationsAsync,
  scheduleNotificationAsync,
  unregisterForNotificationsAsync,
  type DevicePushToken,
  type NotificationResponse,
} from 'expo-notifications';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { isInBackground } from '@/platform/device/appState';
import { TUIChatEngine } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { askPermission, hasPermission } from '@/platform/notifications/permission';
import {
  allowNotifications,
  emitNotificationTap,
  notifyOfNewMessages,
  subscribe,
} from './messageNotifications';
import type { PushService } from './push.types';

/** `modules/app-config` makes it; the chat service names it, too. */
const CHANNEL = 'messages';
const STEP_LIMIT_MS = 15_000;

const codeOf = (error: unknown) => (error instanceof Error && 'code' in error ? error.code : '');

function step(name: string, work: Promise<unknown>): Promise<void> {
  const label = `TENCENT_PUSH_${name}`;
  const done = work.then(
    () => undefined,
    (error: unknown) => {
      const code = codeOf(error);
      throw new Error(`${label}_FAILED:${code}:${error instanceof Error ? error.message : error}`);
    },
  );
  return withTimeout(done, STEP_LIMIT_MS, () => new Error(`${label}_TIMEOUT`));
}

const notShown = (error: unknown) => console.warn('[Push] notification not changed', error);

function show(conversation: ChatConversation): void {
  const { conversationID } = conversation;
  const body = conversation.getLastMessage('text');
  scheduleNotificationAsync({
    identifier: conversationID,
    content: { title: conversation.getShowName(), body, data: { conversationID } },
    trigger: { channelId: CHANNEL },
  }).catch(notShown);
}
const takeAway = (conversationID: string) =>
  void dismissNotificationAsync(conversationID).catch(notShown);
/**
 * Removes the notifications of messages, so that the next user doesn't see them; those of calls end with their
 * calls.
 */
async function dismissAllNotifications(): Promise<void> {
  for (const { request } of await getPresentedNotificationsAsync()) {
    if (request.content.data?.conversationID) takeAway(request.identifier);
  }
}

const textOf = ({ notification }: NotificationResponse) =>
  JSON.stringify(notification.request.content.data ?? {});
addNotificationResponseReceivedListener((response) => {
  // A tap without a listener has started the app, and is read later by `getLaunchText`.
  if (emitNotificationTap(textOf(response))) clearLastNotificationResponse();
});

/** Tells the chat service where this phone is reached, also when Firebase changes that. */
function syncPushToken(): { named: Promise<void>; stop(): void } {
  const { chat } = TUIChatEngine.getContext();
  let told: unknown;
  const tell = async ({ data }: DevicePushToken) => {
    // Asking for the address announces it, too.
    if (data === told) return;
    told = data;
    await chat?.setPushToken(String(data));
  };
  const { remove } = addPushTokenListener((address) => {
    tell(address).catch((error: unknown) => console.warn('[Push] address not told', error));
  });
  return { named: getDevicePushTokenAsync().then(tell), stop: remove };
}

/** Ends the phone's push address: senders get an error from then on, and forget it. */
async function unregisterPushToken(): Promise<void> {
  try {
    await unregisterForNotificationsAsync();
  } catch (error) {
    // A build without Firebase has no address.
    if (codeOf(error) !== 'E_REGISTRATION_FAILED') throw error;
  }
}

let registrationID = '';
let stopFollowing = () => {};

const service: PushService = {
  hasPermission,
  askPermission,
  setRegistrationID: async (id) => void (registrationID = id),
  register() {
    stopFollowing();
    const stopLine = notifyOfNewMessages({ isOutOfSight: isInBackground, show, takeAway });
    const { named, stop } = syncPushToken();
    stopFollowing = () => {
      stopLine();
      stop();
    };
    return step('REGISTER', named);
  },
  getRegistrationID: async () => registrationID,
  unregister() {
    stopFollowing();
    stopFollowing = () => {};
    registrationID = '';
    dismissAllNotifications().catch(notShown);
    return step('UNREGISTER', unregisterPushToken());
  },
  bringsCalls: true,
  showMessages(isWanted) {
    allowNotifications(isWanted);
    if (!isWanted) dismissAllNotifications().catch(notShown);
  },
  // The system shows none while the app is on screen, unless the app asks for them.
  stayQuietInForeground: () => {},
  async getLaunchText() {
    const response = getLastNotificationResponse();
    clearLastNotificationResponse();
    return response ? textOf(response) : '';
  },
  subscribe,
};

export const getPushService = (): PushService | undefined => service;
