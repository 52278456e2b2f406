import { deviceFiles } from '@/platform/files/deviceFiles';
import {
  buildChatMediaCacheFileName,
  type ChatMediaCacheRequest,
  resolveChatMediaCacheScope,
} from './mediaNames';

export const MEDIA_FOLDER = `${deviceFiles.cacheFolder}vorna-chat-media/`;

export const folderOf = (scope?: string) => `${MEDIA_FOLDER}${resolveChatMediaCacheScope(scope)}/`;
export const cachePathForRequest = (request: ChatMediaCacheRequest) =>
  `${folderOf()}${request.kind}/${buildChatMediaCacheFileName(request)}`;
/** Holds the time of the last use, in milliseconds. */
export const accessPathOf = (path: string) => `${path}.access`;

export const ignore = () => undefined;

/** When a copy's last use was written down in this run, and how long that is good enough. */
const stamped = new Map<string, number>();
const STAMP_PAUSE_MS = 60_000;

/** Files being downloaded. A download whose file is no longer in this set was cancelled. */
export const partsUnderWay = new Set<string>();
/** Copies seen in this run, so that a row that comes back draws its picture at once. */
export const knownCopies = new Map<string, string>();

export async function removePathAndAccess(path: string): Promise<void> {
  knownCopies.delete(path);
  await deviceFiles.remove(path).catch(ignore);
  stamped.delete(path);
  await deviceFiles.remove(accessPathOf(path)).catch(ignore);
}

export async function openCachedFile(path: string): Promise<string> {
  const address = await deviceFiles.addressOf(path);
  knownCopies.set(path, address);
  // Scrolling uses the same pictures again and again, so their last use is written only now and then.
  if (Date.now() - (stamped.get(path) ?? 0) > STAMP_PAUSE_MS) {
    stamped.set(path, Date.now());
    await deviceFiles.write(accessPathOf(path), String(Date.now())).catch(ignore);
  }
  return address;
}

export async function findCachedFile(path: string): Promise<string | null> {
  const file = await deviceFiles.find(path);
  if (!file) return null;
  if (file.size > 0) return openCachedFile(path);
  await removePathAndAccess(path);
  return null;
}
