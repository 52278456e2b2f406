import { keyValue } from '@/platform/storage/keyValue';

/** A small record that outlives the app while the user is in a wallet app. */
export interface PendingRecord<T extends { createdAt: number }> {
  read(): Promise<T | undefined>;
  write(record: T): Promise<void>;
  remove(): Promise<void>;
}

export function pendingRecord<T extends { createdAt: number }>(
  key: string,
  parse: (stored: Record<string, unknown>) => Omit<T, 'createdAt'> | undefined,
): PendingRecord<T> {
  return {
    async read() {
      try {
        const stored: unknown = JSON.parse((await keyValue.getItem(key)) ?? 'null');
        if (typeof stored !== 'object' || stored === null) return undefined;
        const fields = stored as Record<string, unknown>;
        const rest = parse(fields);
        if (!rest || typeof fields.createdAt !== 'number') return undefined;
        return { ...rest, createdAt: fields.createdAt } as T;
      } catch {
        return undefined;
      }
    },
    write: (record) => keyValue.setItem(key, JSON.stringify(record)),
    remove: () => keyValue.removeItem(key),
  };
}

export const textField = (value: unknown) =>
  typeof value === 'string' && value.trim() !== '' ? value : undefined;
