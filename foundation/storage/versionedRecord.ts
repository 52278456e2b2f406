import { keyValue } from '@/platform/storage/keyValue';
import { serialQueue } from '@/foundation/flow/serialQueue';

/** A small record on the device. What can't be read counts as the default. */
export interface VersionedRecord<T> {
  read(): Promise<T>;
  write(value: T): Promise<void>;
  remove(): Promise<void>;
}

/**
 * `parse` turns the stored JSON value into the record, or gives undefined for one it does not know.
 * Operations of one record run in the order of the calls, so a slow write never lands after a removal.
 */
export function versionedRecord<T>(
  key: string,
  version: number,
  fallback: () => T,
  parse: (stored: Record<string, unknown>) => T | undefined,
): VersionedRecord<T> {
  const enqueue = serialQueue();
  return {
    read: () =>
      enqueue(async () => {
        try {
          const stored: unknown = JSON.parse((await keyValue.getItem(key)) ?? 'null');
          const isRecord = typeof stored === 'object' && stored !== null && !Array.isArray(stored);
          if (!isRecord || (stored as Record<string, unknown>).v !== version) return fallback();
          return parse(stored as Record<string, unknown>) ?? fallback();
        } catch {
          return fallback();
        }
      }),
    write: (value) =>
      enqueue(() => keyValue.setItem(key, JSON.stringify({ v: version, ...value }))),
    remove: () => enqueue(() => keyValue.removeItem(key)),
  };
}
