import { browserTable } from '@/platform/storage/browserTable.web';
import type { DeviceFiles, FileFacts } from './deviceFiles.types';

interface StoredFile extends FileFacts {
  bytes: Blob;
}

const table = browserTable('vorna-files');
/** Addresses given out; each keeps its bytes reachable until the file is gone. */
const addresses = new Map<string, string>();

function forgetAddress(path: string): void {
  const address = addresses.get(path);
  if (address) URL.revokeObjectURL(address);
  addresses.delete(path);
}

const folderOf = (path: string) => path.replace(/\/*$/, '/');
const factsOf = ({ path, size, modifiedAt }: StoredFile) => ({ path, size, modifiedAt });

async function read(path: string): Promise<Blob> {
  const file = await table.get<StoredFile>(path);
  if (!file) throw new Error(`There is no file "${path}"`);
  return file.bytes;
}

async function put(path: string, bytes: Blob): Promise<void> {
  forgetAddress(path);
  const file: StoredFile = { path, bytes, size: bytes.size, modifiedAt: Date.now() };
  await table.put(path, file);
}

export const deviceFiles: DeviceFiles = {
  cacheFolder: 'cache/',
  async find(path) {
    const file = await table.get<StoredFile>(path);
    return file && factsOf(file);
  },
  filesIn: async (folder) => (await table.values<StoredFile>(folderOf(folder))).map(factsOf),
  async foldersIn(folder) {
    const start = folderOf(folder);
    const below = (await table.keys(start)).map((path) => path.slice(start.length).split('/'));
    return [...new Set(below.flatMap(([name = '', ...rest]) => (rest.length > 0 ? name : [])))];
  },
  readText: async (path) => (await read(path)).text(),
  write: (path, content) => put(path, new Blob([content])),
  async move(from, to) {
    await put(to, await read(from));
    await table.delete(from);
    forgetAddress(from);
  },
  async adopt(address, to) {
    await put(to, await (await fetch(address)).blob());
    URL.revokeObjectURL(address);
  },
  async remove(path) {
    const folder = folderOf(path);
    for (const known of [...addresses.keys()]) {
      if (known === path || known.startsWith(folder)) forgetAddress(known);
    }
    await table.delete(path);
    await table.clear(folder);
  },
  async download({ url, to, timeoutMs, onProgress }) {
    const answer = await fetch(url, { signal: AbortSignal.timeout(timeoutMs) });
    if (!answer.ok || !answer.body) throw new Error(`${url} answered ${answer.status}`);
    const total = Number(answer.headers.get('Content-Length') ?? 0);
    let received = 0;
    const counted = answer.body.pipeThrough(
      new TransformStream<Uint8Array, Uint8Array>({
        transform(part, next) {
          received += part.byteLength;
          onProgress?.(received, total);
          next.enqueue(part);
        },
      }),
    );
    // The kind goes with the bytes: players refuse a file without one.
    const headers = { 'Content-Type': answer.headers.get('Content-Type') ?? '' };
    await put(to, await new Response(counted, { headers }).blob());
  },
  async addressOf(path) {
    const bytes = addresses.has(path) ? undefined : await read(path);
    const known = addresses.get(path);
    if (known || !bytes) return known ?? '';
    const address = URL.createObjectURL(bytes);
    addresses.set(path, address);
    return address;
  },
};
