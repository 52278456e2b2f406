import { mkdtempSync, readdirSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openStore, type Store } from '@/local/store/database';
import { createFileStore, fileMigrations, isTooLargeForPortrait } from './fileStore';

const MB = 1024 * 1024;
let folder: string;
let store: Store;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vorna-files-'));
  store = openStore(join(folder, 'vorna.db'), fileMigrations);
});
afterEach(() => {
  store.close();
  rmSync(folder, { recursive: true });
});

const bytes = (megabytes: number) =>
  Readable.from(Array.from({ length: megabytes }, () => Buffer.alloc(MB)));

it('one account leaves room for the others, whether it sends one by one or all at once', async () => {
  // A disk with 330 MB left, of which 300 are for what people write.
  const freeOn = (place: string) =>
    readdirSync(place).reduce((left, name) => left - statSync(join(place, name)).size, 330 * MB);
  const files = createFileStore(store, folder, () => '', freeOn);
  const send = (owner: string, size: number) => files.keep(bytes(size), 'image/png', { owner });
  await send('mallory', 10);
  const all = await Promise.allSettled([1, 2, 3, 4].map(() => send('mallory', 10)));
  expect(all.some(({ status }) => status === 'rejected')).toBe(true);
  await expect(send('mallory', 10)).rejects.toThrow('one account');
  await expect(send('maya', 2)).resolves.toMatchObject({ size: 2 * MB });
  expect(readdirSync(join(folder, 'files')).filter((name) => name.endsWith('.part'))).toEqual([]);

  await files.forget('mallory');
  await expect(send('leo', 10)).resolves.toMatchObject({ size: 10 * MB });
});

it.each(['/files/a', '/files/%61', '//files/a', '/%66iles/a', '/x/../files/a'])(
  'knows a huge picture however its address is written: %s',
  (path) => {
    const rest = `${'a'.repeat(31)}.png`;
    store.run('INSERT INTO files VALUES (?, ?, ?, ?)', `a${rest}`, 'mallory', 12_000, 1e8);
    for (const end of ['', '?name=b', '#b']) {
      expect(isTooLargeForPortrait(store, `http://localhost:1${path}${rest}${end}`)).toBe(true);
    }
  },
);
