import { singleFlight } from '@/foundation/flow/singleFlight';
import { deviceFiles } from '@/platform/files/deviceFiles';
import type { Download, FileFacts } from '@/platform/files/deviceFiles.types';
import {
  buildChatMediaCacheFileName,
  isRemoteChatMediaUri,
  resolveChatMediaCacheScope,
  type ChatMediaCacheRequest,
} from './mediaNames';

export const CHAT_MEDIA_CACHE_MAX_BYTES = 500 * 1024 * 1024;
const MOST_FILES = 1500;
/** Downloads that end together are tidied up after together. */
const PRUNE_DELAY_MS = 1500;

const ROOT = `${deviceFiles.cacheFolder}vorna-chat-media/`;

const folderOf = (scope?: string) => `${ROOT}${resolveChatMediaCacheScope(scope)}/`;
const pathOf = (request: ChatMediaCacheRequest) =>
  `${folderOf()}${request.kind}/${buildChatMediaCacheFileName(request)}`;
/** Holds the time of the last use, in milliseconds. */
const stampOf = (path: string) => `${path}.access`;

const ignore = () => undefined;

/** When a copy's last use was written down in this run, and how long that is good enough. */
const stamped = new Map<string, number>();
const STAMP_PAUSE_MS = 60_000;

/** Files being fetched right now. One that is no longer named here has been given up. */
const underWay = new Set<string>();
/** Copies seen in this run, so that a row that comes back draws its picture at once. */
const known = new Map<string, string>();

async function removeCopy(path: string): Promise<void> {
  known.delete(path);
  await deviceFiles.remove(path).catch(ignore);
  stamped.delete(path);
  await deviceFiles.remove(stampOf(path)).catch(ignore);
}

async function openCopy(path: string): Promise<string> {
  const address = await deviceFiles.addressOf(path);
  known.set(path, address);
  // Whoever scrolls through a chat uses its pictures again and again.
  if (Date.now() - (stamped.get(path) ?? 0) > STAMP_PAUSE_MS) {
    stamped.set(path, Date.now());
    await deviceFiles.write(stampOf(path), String(Date.now())).catch(ignore);
  }
  return address;
}

async function findCopy(path: string): Promise<string | null> {
  const file = await deviceFiles.find(path);
  if (!file) return null;
  if (file.size > 0) return openCopy(path);
  await removeCopy(path);
  return null;
}

/** The copy's address, when it has been used before in this run. */
export function peekCachedChatMediaUri(request: ChatMediaCacheRequest): string | undefined {
  return known.get(pathOf(request));
}

/** The address of the copy on this device; local addresses are their own copy. */
export async function getCachedChatMediaUri(
  request: ChatMediaCacheRequest,
): Promise<string | null> {
  const source = request.sourceUri.trim();
  if (!isRemoteChatMediaUri(source)) return source || null;
  return findCopy(pathOf(request)).catch(() => null);
}

type OnProgress = NonNullable<Download['onProgress']>;
/** Whoever wants to know how far a download is, also those who came after its begin. */
const followers = new Map<string, Set<OnProgress>>();

const fetchCopy = singleFlight(
  async (path: string, { sourceUri, kind }: ChatMediaCacheRequest) => {
    const isLarge = kind === 'video' || kind === 'file';
    const part = `${path}.${Date.now()}-${Math.random().toString(36).slice(2, 8)}.part`;
    underWay.add(part);
    try {
      const url = sourceUri.trim().split('#', 1)[0] ?? '';
      await deviceFiles.download({
        url,
        to: part,
        timeoutMs: isLarge ? 300_000 : 60_000,
        onProgress: (received, total) =>
          followers.get(path)?.forEach((tell) => tell(received, total)),
      });
      const file = await deviceFiles.find(part);
      // Its user may have signed out meanwhile: nothing of theirs may stay behind.
      if (!file?.size || !underWay.has(part)) return null;
      await removeCopy(path);
      await deviceFiles.move(part, path);
      schedulePrune();
      return await openCopy(path);
    } catch {
      return null;
    } finally {
      underWay.delete(part);
      await deviceFiles.remove(part).catch(ignore);
    }
  },
  (path) => path,
);

/** Fetches what is not here yet; null when it could not be had. */
export async function downloadAndCacheChatMedia(
  request: ChatMediaCacheRequest,
  { onProgress }: { onProgress?: OnProgress } = {},
): Promise<string | null> {
  if (!isRemoteChatMediaUri(request.sourceUri)) return request.sourceUri.trim() || null;
  const path = pathOf(request);
  const copy = await findCopy(path).catch(() => null);
  if (copy) return copy;
  const all = followers.get(path) ?? new Set();
  if (onProgress) followers.set(path, all.add(onProgress));
  try {
    return await fetchCopy(path, request);
  } finally {
    if (onProgress) all.delete(onProgress);
    if (all.size === 0) followers.delete(path);
  }
}

export async function removeCachedChatMedia(request: ChatMediaCacheRequest): Promise<void> {
  if (isRemoteChatMediaUri(request.sourceUri)) await removeCopy(pathOf(request));
}

// ---- how much is kept ----

/** The finished copies in a folder; what an earlier run left half done or empty goes away. */
async function copiesIn(folder: string): Promise<FileFacts[]> {
  const copies: FileFacts[] = [];
  for (const file of await deviceFiles.filesIn(folder).catch(() => [])) {
    if (file.path.endsWith('.access')) continue;
    if (file.path.endsWith('.part')) {
      if (!underWay.has(file.path)) await deviceFiles.remove(file.path).catch(ignore);
    } else if (file.size > 0) copies.push(file);
    else await removeCopy(file.path);
  }
  return copies;
}

async function lastUseOf({ path, modifiedAt }: FileFacts): Promise<number> {
  const stamp = Number(await deviceFiles.readText(stampOf(path)).catch(() => 0));
  return stamp > 0 ? stamp : modifiedAt;
}

const totalOf = (copies: readonly FileFacts[]) => copies.reduce((sum, { size }) => sum + size, 0);

/** Keeps the media of all users together within the limits; what was not used for longest goes first. */
export async function pruneChatMediaCache(): Promise<void> {
  const copies = await copiesIn(ROOT);
  let bytes = totalOf(copies);
  let count = copies.length;
  const isTooMuch = () => count > MOST_FILES || bytes > CHAT_MEDIA_CACHE_MAX_BYTES;
  if (!isTooMuch()) return;
  const dated = await Promise.all(
    copies.map(async (copy) => ({ ...copy, lastUse: await lastUseOf(copy) })),
  );
  for (const { path, size } of dated.sort((a, b) => a.lastUse - b.lastUse)) {
    if (!isTooMuch()) return;
    await removeCopy(path);
    bytes -= size;
    count -= 1;
  }
}

let pruning: ReturnType<typeof setTimeout> | undefined;
function schedulePrune(): void {
  pruning ??= setTimeout(() => {
    pruning = undefined;
    void pruneChatMediaCache();
  }, PRUNE_DELAY_MS);
}

export const getChatMediaCacheSize = async (userID?: string): Promise<number> =>
  totalOf(await copiesIn(folderOf(userID)));

async function clear(folder: string): Promise<boolean> {
  for (const part of underWay) if (part.startsWith(folder)) underWay.delete(part);
  for (const path of known.keys()) if (path.startsWith(folder)) known.delete(path);
  return deviceFiles.remove(folder).then(
    () => true,
    () => false,
  );
}

/** Removes one user's media; false when something stayed. */
export const clearChatMediaCacheForScope = (userID?: string): Promise<boolean> =>
  clear(folderOf(userID));

/** Removes the media of everybody else who has used this device. */
export async function clearChatMediaCacheOfOthers(userID: string): Promise<void> {
  const own = resolveChatMediaCacheScope(userID);
  const scopes = await deviceFiles.foldersIn(ROOT).catch(() => []);
  await Promise.all(
    scopes.filter((scope) => scope !== own).map((scope) => clear(`${ROOT}${scope}/`)),
  );
}
