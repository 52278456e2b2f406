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
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { alertFailure, attempt } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { ChatError } from '@/platform/im/client/chatError';
import { TYPES } from '@/platform/im/constants';

const OPTIONS = {
  receive_and_notify: TYPES.V2TIM_RECEIVE_MESSAGE,
  not_receive: TYPES.V2TIM_NOT_RECEIVE_MESSAGE,
  receive_not_notify: TYPES.V2TIM_RECEIVE_NOT_NOTIFY_MESSAGE,
} as const satisfies Record<MessageNotificationMode, number>;

/**
 * Some chat services know the option only once their operator has switched it on: in the console, as "Do not disturb"
 * for all chats (features, login and messages).
 */
const NOT_SWITCHED_ON = /72011|免打扰|do not disturb/i;
const isSwitchedOff = (error: unknown): boolean =>
  error instanceof ChatError && NOT_SWITCHED_ON.test(`${error.code} ${error.message}`);

/** The chat service decides who is notified while offline, so it has to accept the choice first. */
async function applyNotificationChoice({ mode, isOn }: NotificationChoice): Promise<void> {
  const choice = { mode, isOn };
  try {
    await withIMChange((chat) => chat.setAllReceiveMessageOpt(OPTIONS[modeInForce(choice)]));
  } catch (error) {
    if (!isSwitchedOff(error)) throw error;
    await saveNotificationChoice({ ...choice, isOnlyHere: true });
    return showThemedAlert({ message: t('messageNotification.onlyHere') });
  }
  await saveNotificationChoice(choice);
  // At the top it would lie over the switch.
  showToast({
    type: 'success',
    text1: t('messageNotification.saveSuccess'),
    position: 'bottom',
  });
}

/** The user's choice until the service has accepted it. */
export const wantedNotifications = createAccountStore<NotificationChoice | null>(null);

const inTurn = serialQueue();

/** A second change is based on the first one, even if that is still being sent. */
export async function chooseNotifications(change: Partial<NotificationChoice>): Promise<void> {
  const known = wantedNotifications.get() ?? notificationChoice.get() ?? USUAL_CHOICE;
  const choice = { ...known, ...change };
  if (choice.mode === known.mode && choice.isOn === known.isOn) return;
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
  const kept = notificationChoice.get();
  if (kept?.isOnlyHere) {
    // A newer choice is on its way by itself.
    if (wantedNotifications.get()) return;
    // The service may take it by now.
    await chat.setAllReceiveMessageOpt(OPTIONS[own]);
    if (notificationChoice.get() === kept)
      await saveNotificationChoice({ ...kept, isOnlyHere: false });
    return;
  }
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
