import {
  loadMessageNotificationModeFromStorage,
  MESSAGE_NOTIFICATION_MODES,
  modeInForce,
  notificationChoice,
  saveNotificationChoice,
  USUAL_CHOICE,
  type MessageNotificationMode,
  type NotificationChoice,
} from '@/chat/session/notificationMode';
import { getIMChat, subscribeIMReadyOrReconnect, withIMChange } from '@/foundation/chat/chatClient';
import { createAccountStore, whileSignedIn } from '@/foundation/session/perAccount';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { alertFailure, attempt } from '@/foundation/ui/attempt';
import { TYPES } from '@/platform/im/constants';

const OPTIONS = {
  receive_and_notify: TYPES.V2TIM_RECEIVE_MESSAGE,
  not_receive: TYPES.V2TIM_NOT_RECEIVE_MESSAGE,
  receive_not_notify: TYPES.V2TIM_RECEIVE_NOT_NOTIFY_MESSAGE,
} as const satisfies Record<MessageNotificationMode, number>;

/** The chat service decides who is notified while offline, so it has to accept the choice first. */
async function applyNotificationChoice(choice: NotificationChoice): Promise<void> {
  await withIMChange((chat) => chat.setAllReceiveMessageOpt(OPTIONS[modeInForce(choice)]));
  await saveNotificationChoice(choice);
}

/** The user's choice until the service has accepted it. */
export const wantedNotifications = createAccountStore<NotificationChoice | null>(null);

const inTurn = serialQueue();

/** A second change is based on the first one, even if that is still being sent. */
export async function chooseNotifications(change: Partial<NotificationChoice>): Promise<void> {
  const known = wantedNotifications.get() ?? notificationChoice.get() ?? USUAL_CHOICE;
  const choice = { ...known, ...change };
  wantedNotifications.set(choice);
  const isWanted = () => wantedNotifications.get() === choice;
  const apply = async () => {
    if (isWanted()) await applyNotificationChoice(choice);
  };
  await attempt(() => inTurn(apply), alertFailure('messageNotification.saveFailed'));
  if (isWanted()) wantedNotifications.set(null);
}

/** The service keeps one choice for the account, which may have been made on another device. */
async function loadChoiceFromIM(): Promise<void> {
  const isHere = whileSignedIn();
  const own = await loadMessageNotificationModeFromStorage();
  const chat = getIMChat();
  if (!chat?.isReady()) return;
  const { data: option } = await chat.getAllReceiveMessageOpt();
  const mode = MESSAGE_NOTIFICATION_MODES.find((one) => OPTIONS[one] === option);
  // The service doesn't store that the switch is off, so the local choice counts.
  if (!isHere() || !mode || mode === own) return;
  await saveNotificationChoice({ mode, isOn: true });
}

export function syncReceiveOption(): () => void {
  const learn = () =>
    void loadChoiceFromIM().catch((error: unknown) =>
      console.warn('[settings] choice unknown', error),
    );
  learn();
  return subscribeIMReadyOrReconnect(learn);
}
