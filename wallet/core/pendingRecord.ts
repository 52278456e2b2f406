import type { DeviceRecordName } from '@/foundation/storage/recordNames';
import { deviceRecord, jsonRecord, type StoredRecord } from '@/foundation/storage/storedRecord';

/** A small record that outlives the app while the user is in a wallet app. */
export const pendingRecord = <Fields extends object>(
  name: DeviceRecordName,
  parse: (stored: Readonly<Record<string, unknown>>) => Fields | undefined,
): StoredRecord<Fields & { createdAt: number }> =>
  deviceRecord(
    name,
    jsonRecord((stored) => {
      const fields = parse(stored);
      const { createdAt } = stored;
      return fields && typeof createdAt === 'number' ? { ...fields, createdAt } : undefined;
    }),
  );

export const textField = (value: unknown) =>
  typeof value === 'string' && value.trim() !== '' ? value : undefined;
