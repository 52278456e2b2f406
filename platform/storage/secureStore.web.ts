/*
 * Encrypts each text with AES-GCM before it goes into a browser table, and decrypts it on the way
 * out. One key serves all texts; it is made when first needed and kept in the same table.
 */
import { singleFlight } from '@/foundation/flow/singleFlight';
import { browserTable } from './browserTable.web';
import type { SecureStore } from './secureStore.types';

interface SealedText {
  iv: Uint8Array<ArrayBuffer>;
  bytes: ArrayBuffer;
}

const table = browserTable('vorna-secure');
/**
 * Texts are stored under `text:` plus their key, so none can overwrite this entry.
 */
const KEY_NAME = '#key';

// The key can't be exported by any script; the browser keeps it as an object beside the sealed texts.
const encryptionKey = singleFlight(async () => {
  const kept = await table.get<CryptoKey>(KEY_NAME);
  if (kept) return kept;
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  await table.put(KEY_NAME, made);
  return made;
});

export const secureStore: SecureStore = {
  async getItem(key) {
    const sealed = await table.get<SealedText>(`text:${key}`);
    if (!sealed) return null;
    // Rejects if the bytes were changed or sealed with another key; null means only that nothing
    // is stored.
    const opened = await crypto.subtle.decrypt(
      { name: 'AES-GCM', iv: sealed.iv },
      await encryptionKey(),
      sealed.bytes,
    );
    return new TextDecoder().decode(opened);
  },
  async setItem(key, value) {
    // AES-GCM must not repeat an IV under one key, so each write draws a new one and stores it
    // with the bytes.
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const bytes = await crypto.subtle.encrypt(
      { name: 'AES-GCM', iv },
      await encryptionKey(),
      new TextEncoder().encode(value),
    );
    await table.put(`text:${key}`, { iv, bytes } satisfies SealedText);
  },
  removeItem: (key) => table.delete(`text:${key}`),
};
