import { mkdtempSync, readdirSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PassThrough, Readable } from 'node:stream';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openStore, type Store } from '@/local/store/database';
import { createFileStore, fileMigrations } from './fileStore';
import { faultOfPicture } from './shownPictures';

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

/** A disk with 330 MB left, of which 300 are for what people write. */
const freeOn = (place: string) =>
  readdirSync(place).reduce((left, name) => left - statSync(join(place, name)).size, 330 * MB);

it('one account leaves room for the others, whether it sends one by one or all at once', async () => {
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

it('files that are only announced leave room for those that come', async () => {
  const files = createFileStore(store, folder, () => '', freeOn);
  const silent = Array.from({ length: 60 }, () => new PassThrough());
  const never = silent.map((file, at) => {
    file.write(Buffer.alloc(100));
    return files.keep(file, 'image/png', { owner: `puppet ${at}`, size: 10 * MB });
  });
  await expect(files.keep(bytes(8), '', { owner: 'maya', size: 8 * MB })).resolves.toBeTruthy();
  await expect(files.keep(bytes(1), '', { owner: 'leo', size: 40 * MB })).rejects.toThrow(
    'no room',
  );
  silent.forEach((file) => file.destroy());
  await Promise.allSettled(never);
});

it('a film takes room among its owner’s files until it is gone', async () => {
  const files = createFileStore(store, folder, () => '', freeOn);
  const send = (owner = 'mallory', size = 10) => files.keep(bytes(size), 'image/png', { owner });
  await send('maya', 1);
  for (let piece = 0; piece < 12; piece += 1) files.growFilm('film', 'mallory', MB);
  await expect(send()).rejects.toThrow('one account');
  files.forgetFilm('film');
  await expect(send()).resolves.toMatchObject({ size: 10 * MB });
});

it.each([
  ['one account', () => 'mallory', undefined],
  ['many accounts', (at: number) => `puppet ${at}`, undefined],
  ['many accounts that say how much comes', (at: number) => `puppet ${at}`, 3 * MB],
])('small files of %s at once stay out of the room for words', async (_who, ownerOf, size) => {
  const files = createFileStore(store, folder, () => '', freeOn);
  const all = await Promise.allSettled(
    Array.from({ length: 40 }, (_, at) =>
      files.keep(bytes(3), 'image/png', { owner: ownerOf(at), size }),
    ),
  );
  const kept = all.filter(({ status }) => status === 'fulfilled').length;
  expect(kept).toBeGreaterThan(0);
  expect(kept).toBeLessThanOrEqual(10);
  // Refused files don't count against the quota.
  for (let at = 0; at < 40; at += 1) await files.forget(ownerOf(at));
  await expect(files.keep(bytes(3), 'image/png', { owner: 'maya' })).resolves.toBeTruthy();
});

it.each(['/files/a', '/files/%61', '//files/a', '/%66iles/a', '/x/../files/a'])(
  'knows a huge picture however its address is written: %s',
  (path) => {
    const rest = `${'a'.repeat(31)}.png`;
    store.run('INSERT INTO files VALUES (?, ?, ?, ?)', `a${rest}`, 'mallory', 12_000, 1e8);
    for (const end of ['', '?name=b', '#b']) {
      expect(faultOfPicture(store, `http://localhost:1${path}${rest}${end}`)).toBeDefined();
    }
  },
);
