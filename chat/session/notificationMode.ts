import { createAccountStore, myId, whileSignedIn } from '@/foundation/session/perAccount';
import { accountRecord, versionedRecord } from '@/foundation/storage/storedRecord';

export const MESSAGE_NOTIFICATION_MODES = [
  'receive_and_notify',
  'not_receive',
  'receive_not_notify',
] as const;
export type MessageNotificationMode = (typeof MESSAGE_NOTIFICATION_MODES)[number];

export interface NotificationChoice {
  mode: MessageNotificationMode;
  /** Off, nothing sounds or pops up, and the mode waits until it is on again. */
  isOn: boolean;
  /** The chat service hasn't taken the choice: it counts on this device alone. */
  isOnlyHere?: boolean;
}

const recordOf = accountRecord(
  'vorna_message_notification_v1',
  versionedRecord<NotificationChoice>(1, (stored) => {
    const mode = MESSAGE_NOTIFICATION_MODES.find((one) => one === stored.mode);
    return mode && { mode, isOn: stored.isOn !== false, isOnlyHere: stored.isOnlyHere === true };
  }),
);

export const USUAL_CHOICE: NotificationChoice = { mode: 'receive_and_notify', isOn: true };

/** The choice on the settings page; null until it has been read for the signed-in account. */
export const notificationChoice = createAccountStore<NotificationChoice | null>(null);
/** The mode that applies now. */
export const messageNotificationMode = createAccountStore<MessageNotificationMode | null>(null);

export const modeInForce = ({ mode, isOn }: NotificationChoice): MessageNotificationMode =>
  isOn || mode !== 'receive_and_notify' ? mode : 'receive_not_notify';

const setNotificationChoice = (choice: NotificationChoice | null) => {
  notificationChoice.set(choice);
  messageNotificationMode.set(choice && modeInForce(choice));
};

export async function loadMessageNotificationModeFromStorage(): Promise<MessageNotificationMode> {
  const me = myId();
  const isHere = whileSignedIn();
  const own = me ? await recordOf(me).read() : undefined;
  const choice = own ?? USUAL_CHOICE;
  // A choice made meanwhile is newer.
  const newer = notificationChoice.get();
  if (isHere() && !newer) setNotificationChoice(choice);
  return modeInForce(newer ?? choice);
}

export async function saveNotificationChoice(choice: NotificationChoice): Promise<void> {
  const me = myId();
  const isHere = whileSignedIn();
  if (!me) return;
  await recordOf(me).write(choice);
  if (isHere()) setNotificationChoice(choice);
}
