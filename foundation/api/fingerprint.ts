import { randomHex } from '@/platform/device/random';
import { keyValue } from '@/platform/storage/keyValue';

const KEY = 'vorna_device_fingerprint_v1';

let known: string | null = null;
let loading: Promise<string> | undefined;

const make = () => `vorna-${randomHex(16)}`;

async function load(): Promise<string> {
  try {
    const stored = (await keyValue.getItem(KEY))?.trim().slice(0, 128);
    if (stored) return stored;
    const made = make();
    await keyValue.setItem(KEY, made);
    return made;
  } catch {
    // The next start tries the store again.
    return make();
  }
}

/** The id of this installation, made once. Never fails. */
export function ensureDeviceFingerprint(): Promise<string> {
  return (loading ??= load().then((fingerprint) => (known = fingerprint)));
}

export const getDeviceFingerprint = (): string | null => known;
