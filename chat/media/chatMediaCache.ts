import type { Download } from '@/platform/files/deviceFiles.types';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { deviceFiles } from '@/platform/files/deviceFiles';
import {
  type ChatMediaCacheRequest,
  isRemoteChatMediaUri,
  resolveChatMediaCacheScope,
} from './mediaNames';
import {
  findCachedFile,
  folderOf,
  ignore,
  knownCopies,
  openCachedFile,
  cachePathForRequest,
  removePathAndAccess,
  MEDIA_FOLDER,
  partsUnderWay,
} from './cachedFiles';
import { scheduleCachePrune } from './pruneChatMediaCache';

/** The copy's address, when it has been used before in this run. */
export function peekCachedChatMediaUri(request: ChatMediaCacheRequest): string | undefined {
  return knownCopies.get(cachePathForRequest(request));
}

/** The address of the copy on this device; local addresses are their own copy. */
export async function getCachedChatMediaUri(
  request: ChatMediaCacheRequest,
): Promise<string | null> {
  const source = request.sourceUri.trim();
  if (!isRemoteChatMediaUri(source)) return source || null;
  return findCachedFile(cachePathForRequest(request)).catch(() => null);
}

/** Puts a file that was made here beside those that were fetched; gives its address. */
export async function addToChatMediaCache(
  made: string,
  request: ChatMediaCacheRequest,
): Promise<string> {
  const path = cachePathForRequest(request);
  await deviceFiles.adopt(made, path);
  scheduleCachePrune();
  return openCachedFile(path);
}

type OnProgress = NonNullable<Download['onProgress']>;
/** Listeners for the progress of downloads, also for callers who join later. */
const followers = new Map<string, Set<OnProgress>>();

const fetchCopy = singleFlight(
  async (path: string, { sourceUri, kind }: ChatMediaCacheRequest) => {
    const isLarge = kind === 'video' || kind === 'file';
    const part = `${path}.${Date.now()}-${Math.random().toString(36).slice(2, 8)}.part`;
    partsUnderWay.add(part);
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
      // The user may have signed out meanwhile: none of their files may stay behind.
      if (!file?.size || !partsUnderWay.has(part)) return null;
      await removePathAndAccess(path);
      await deviceFiles.move(part, path);
      scheduleCachePrune();
      return await openCachedFile(path);
    } catch {
      return null;
    } finally {
      partsUnderWay.delete(part);
      await deviceFiles.remove(part).catch(ignore);
    }
  },
  (path) => path,
);

/** Downloads a file unless it is on the device; null when that fails. */
export async function downloadAndCacheChatMedia(
  request: ChatMediaCacheRequest,
  { onProgress }: { onProgress?: OnProgress } = {},
): Promise<string | null> {
  if (!isRemoteChatMediaUri(request.sourceUri)) return request.sourceUri.trim() || null;
  const path = cachePathForRequest(request);
  const copy = await findCachedFile(path).catch(() => null);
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
  if (isRemoteChatMediaUri(request.sourceUri))
    await removePathAndAccess(cachePathForRequest(request));
}

async function clearCacheFolder(folder: string): Promise<boolean> {
  for (const part of partsUnderWay) if (part.startsWith(folder)) partsUnderWay.delete(part);
  for (const path of knownCopies.keys()) if (path.startsWith(folder)) knownCopies.delete(path);
  return deviceFiles.remove(folder).then(
    () => true,
    () => false,
  );
}

/** Removes one user's media; false when something stayed. */
export const clearChatMediaCacheForScope = (userID?: string): Promise<boolean> =>
  clearCacheFolder(folderOf(userID));

/** Removes the media of all other accounts on this device. */
export async function clearChatMediaCacheOfOthers(userID: string): Promise<void> {
  const own = resolveChatMediaCacheScope(userID);
  const scopes = await deviceFiles.foldersIn(MEDIA_FOLDER).catch(() => []);
  await Promise.all(
    scopes
      .filter((scope) => scope !== own)
      .map((scope) => clearCacheFolder(`${MEDIA_FOLDER}${scope}/`)),
  );
}
