import { asRecord, isRecord, type UnknownRecord } from '@/foundation/api/records';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { readAs, type Schema } from '@/foundation/schemas/schemas';
import { keyValue } from '@/platform/storage/keyValue';
import { secureStore } from '@/platform/storage/secureStore';
import type { SecureStore } from '@/platform/storage/secureStore.types';
import type { AccountRecordName, DeviceRecordName, SecretRecordName } from './recordNames';

/** A small record on the device. Its operations run in the order of the calls. */
export interface StoredRecord<T> {
  /** Undefined where there is none, or none that can be read. */
  read(): Promise<T | undefined>;
  /** As `read`, but fails when the store can't be read, so that a stored record doesn't count as missing. */
  load(): Promise<T | undefined>;
  write(value: T): Promise<void>;
  /**
   * Reads, changes and writes in one step; undefined removes the record. Fails, and changes nothing, when the store
   * can't be read.
   */
  update(change: (current: T | undefined) => T | undefined): Promise<void>;
  remove(): Promise<void>;
}

/** How a record is written, and checked when it is read. */
export interface RecordForm<T> {
  read(text: string): T | undefined;
  write(value: T): string;
}

export const textRecord = <T extends string>(
  check: (text: string) => T | undefined,
): RecordForm<T> => ({ read: check, write: (value) => value });

/** A text that can't be wrong. */
export const anyText: RecordForm<string> = textRecord((text) => text);

export const jsonRecord = <T extends object>(
  check: (stored: UnknownRecord) => T | undefined,
): RecordForm<T> => ({
  read: (text) => check(asRecord(JSON.parse(text))),
  write: (value) => JSON.stringify(value),
});

/** A record that is read by a schema; invalid ones count as missing. */
export const recordBy = <T extends object>(schema: Schema<T>): RecordForm<T> =>
  jsonRecord((stored) => readAs(schema, stored));

/** Carries its version as "v"; a record of any other version counts as none. */
export const versionedRecord = <T extends object>(
  version: number,
  check: (stored: UnknownRecord) => T | undefined,
): RecordForm<T> => ({
  read(text) {
    const stored: unknown = JSON.parse(text);
    return isRecord(stored) && stored.v === version ? check(stored) : undefined;
  },
  write: (value) => JSON.stringify({ v: version, ...value }),
});

const queues = new Map<string, ReturnType<typeof serialQueue>>();

/** A slow write must never land after the removal that follows it. */
function queueOf(key: string) {
  const queue = queues.get(key) ?? serialQueue();
  queues.set(key, queue);
  return queue;
}

function recordAt<T>(store: SecureStore, key: string, form: RecordForm<T>): StoredRecord<T> {
  const inTurn = queueOf(key);
  const load = async () => {
    const text = await store.getItem(key);
    try {
      return text === null ? undefined : form.read(text);
    } catch {
      return undefined;
    }
  };
  const write = (value: T) => store.setItem(key, form.write(value));
  const remove = () => store.removeItem(key);
  return {
    read: () => inTurn(() => load().catch(() => undefined)),
    load: () => inTurn(load),
    write: (value) => inTurn(() => write(value)),
    update: (change) =>
      inTurn(async () => {
        const next = change(await load());
        await (next === undefined ? remove() : write(next));
      }),
    remove: () => inTurn(remove),
  };
}

export const deviceRecord = <T>(name: DeviceRecordName, form: RecordForm<T>): StoredRecord<T> =>
  recordAt(keyValue, name, form);

export const accountRecord =
  <T>(name: AccountRecordName, form: RecordForm<T>) =>
  (account: string): StoredRecord<T> =>
    recordAt(keyValue, `${name}:${account}`, form);

/** The accounts that have a record of that name on this device, signed in or not. */
export const accountsWith = async (name: AccountRecordName): Promise<string[]> =>
  (await keyValue.getAllKeys())
    .filter((key) => key.startsWith(`${name}:`))
    .map((key) => key.slice(name.length + 1));

/** A record of the device, or of one account: then a colon and its id follow the name. */
export const secretRecord = <T>(
  name: SecretRecordName,
  form: RecordForm<T>,
  whose?: string,
): StoredRecord<T> => recordAt(secureStore, whose ? `${name}:${whose}` : name, form);
