import type { FileFacts } from '@/platform/files/deviceFiles.types';
import { deviceFiles } from '@/platform/files/deviceFiles';
import {
  folderOf,
  ignore,
  removePathAndAccess,
  MEDIA_FOLDER,
  accessPathOf,
  partsUnderWay,
} from './cachedFiles';

const CHAT_MEDIA_CACHE_MAX_BYTES = 500 * 1024 * 1024;
const MOST_FILES = 1500;
/** One cleanup serves all downloads that end together. */
const PRUNE_DELAY_MS = 1500;

/** The finished copies in a folder; partial and empty files of earlier runs are deleted. */
async function collectCacheFiles(folder: string): Promise<FileFacts[]> {
  const copies: FileFacts[] = [];
  for (const file of await deviceFiles.filesIn(folder).catch(() => [])) {
    if (file.path.endsWith('.access')) continue;
    if (file.path.endsWith('.part')) {
      if (!partsUnderWay.has(file.path)) await deviceFiles.remove(file.path).catch(ignore);
    } else if (file.size > 0) copies.push(file);
    else await removePathAndAccess(file.path);
  }
  return copies;
}

async function readLastAccess({ path, modifiedAt }: FileFacts): Promise<number> {
  const stamp = Number(await deviceFiles.readText(accessPathOf(path)).catch(() => 0));
  return stamp > 0 ? stamp : modifiedAt;
}

const totalOf = (copies: readonly FileFacts[]) => copies.reduce((sum, { size }) => sum + size, 0);

/** Keeps the media of all accounts together within the limits; the least recently used files are deleted first. */
export async function pruneChatMediaCache(): Promise<void> {
  const copies = await collectCacheFiles(MEDIA_FOLDER);
  let bytes = totalOf(copies);
  let count = copies.length;
  const isTooMuch = () => count > MOST_FILES || bytes > CHAT_MEDIA_CACHE_MAX_BYTES;
  if (!isTooMuch()) return;
  const dated = await Promise.all(
    copies.map(async (copy) => ({ ...copy, lastUse: await readLastAccess(copy) })),
  );
  for (const { path, size } of dated.sort((a, b) => a.lastUse - b.lastUse)) {
    if (!isTooMuch()) return;
    await removePathAndAccess(path);
    bytes -= size;
    count -= 1;
  }
}

let pruning: ReturnType<typeof setTimeout> | undefined;
export function scheduleCachePrune(): void {
  pruning ??= setTimeout(() => {
    pruning = undefined;
    void pruneChatMediaCache();
  }, PRUNE_DELAY_MS);
}

export const getChatMediaCacheSize = async (userID?: string): Promise<number> =>
  totalOf(await collectCacheFiles(folderOf(userID)));
