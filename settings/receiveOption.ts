import {
  loadMessageNotificationModeFromStorage,
  messageNotificationMode,
  modeInForce,
  saveNotificationChoice,
  type MessageNotificationMode,
  type NotificationChoice,
} from '@/chat/session/notificationMode';
import {
  getIMChat,
  subscribeIMReadyOrReconnect,
  withIMAction,
} from '@/foundation/chat/chatService';
import { TYPES } from '@/platform/im/constants';

const OPTIONS = {
  receive_and_notify: TYPES.V2TIM_RECEIVE_MESSAGE,
  not_receive: TYPES.V2TIM_NOT_RECEIVE_MESSAGE,
  receive_not_notify: TYPES.V2TIM_RECEIVE_NOT_NOTIFY_MESSAGE,
} as const satisfies Record<MessageNotificationMode, number>;

/** The chat service decides who is notified while away, so it has to agree first. */
export async function applyNotificationChoice(choice: NotificationChoice): Promise<void> {
  await withIMAction({
    actionName: 'apply-message-notification-mode',
    run: (chat) => chat.setAllReceiveMessageOpt(OPTIONS[modeInForce(choice)]),
  });
  await saveNotificationChoice(choice);
}

/** The service keeps one choice for the account: at each sign-in it hears what holds on this device. */
export function keepReceiveOption(): () => void {
  let told: MessageNotificationMode | undefined;
  const tell = async () => {
    const mode = messageNotificationMode.get() ?? (await loadMessageNotificationModeFromStorage());
    const chat = getIMChat();
    if (mode === told || !chat?.isReady()) return;
    await chat.setAllReceiveMessageOpt(OPTIONS[mode]);
    told = mode;
  };
  const tellAgain = () =>
    void tell().catch((error: unknown) => console.warn('[settings] quiet not told', error));
  tellAgain();
  return subscribeIMReadyOrReconnect(tellAgain);
}
