import { createStore } from '@/foundation/flow/store';
import { deviceRecord, versionedRecord } from '@/foundation/storage/storedRecord';

export const MESSAGE_NOTIFICATION_MODES = [
  'receive_and_notify',
  'not_receive',
  'receive_not_notify',
] as const;
export type MessageNotificationMode = (typeof MESSAGE_NOTIFICATION_MODES)[number];

const record = deviceRecord(
  'vorna_message_notification_v1',
  versionedRecord(1, (stored) => {
    const mode = MESSAGE_NOTIFICATION_MODES.find((one) => one === stored.mode);
    return mode && { mode };
  }),
);

/** What the user has chosen about new messages; null until it has been read. */
export const messageNotificationMode = createStore<MessageNotificationMode | null>(null);

export async function loadMessageNotificationModeFromStorage(): Promise<MessageNotificationMode> {
  const { mode = 'receive_and_notify' } = (await record.read()) ?? {};
  messageNotificationMode.set(mode);
  return mode;
}

export async function saveMessageNotificationMode(mode: MessageNotificationMode): Promise<void> {
  await record.write({ mode });
  messageNotificationMode.set(mode);
}
