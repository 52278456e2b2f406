import { createStore } from '@/foundation/flow/store';
import { versionedRecord } from '@/foundation/storage/versionedRecord';

export const MESSAGE_NOTIFICATION_MODES = [
  'receive_and_notify',
  'not_receive',
  'receive_not_notify',
] as const;
export type MessageNotificationMode = (typeof MESSAGE_NOTIFICATION_MODES)[number];

const record = versionedRecord<{ mode: MessageNotificationMode }>(
  'vorna_message_notification_v1',
  1,
  () => ({ mode: 'receive_and_notify' }),
  (stored) => {
    const mode = MESSAGE_NOTIFICATION_MODES.find((one) => one === stored.mode);
    return mode && { mode };
  },
);

/** What the user has chosen about new messages; null until it has been read. */
export const messageNotificationMode = createStore<MessageNotificationMode | null>(null);

export async function loadMessageNotificationModeFromStorage(): Promise<MessageNotificationMode> {
  const { mode } = await record.read();
  messageNotificationMode.set(mode);
  return mode;
}

export async function saveMessageNotificationMode(mode: MessageNotificationMode): Promise<void> {
  await record.write({ mode });
  messageNotificationMode.set(mode);
}
