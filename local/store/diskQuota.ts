import { statfsSync } from 'node:fs';

/** Bytes that files leave free on the disk, so that people can still write to each other. */
export const KEPT_FREE = 300 * 1024 * 1024;
/** On a nearly full disk, one account can take this part of the free space in an hour. */
const SHARE = 1 / 500;
const HOUR_MS = 3_600_000;
/** Bytes that a short message takes besides its words. */
const LEAST = 500;
/** Bytes that every account may write while the disk isn't nearly full. */
const LITTLE = 1024 * 1024;

/** Has the code of a full disk, so that it is handled as one. */
class NoRoomError extends Error {
  override name = 'NoRoomError';
  readonly code = 'ENOSPC';
}

export function freeBytes(folder: string): number {
  const { bavail, bsize } = statfsSync(folder);
  return bavail * bsize;
}

/** Keeps accounts from filling the disk with words, one alone or many together: nobody else could write any more. */
export function createDiskQuota(folder: string, freeOn = freeBytes) {
  /** Bytes that each account has written since the start. */
  const written = new Map<string, number>();
  /** Bytes written in this hour, while the disk is nearly full; what was written before doesn't count. */
  const writtenLately = new Map<string, number>();
  let hourEnds = 0;
  return {
    /** Counts bytes that an account writes; throws once they are more than its share. */
    take(user: string, size: number): void {
      const free = freeOn(folder);
      const isScarce = free < KEPT_FREE;
      if (!isScarce || performance.now() > hourEnds) {
        writtenLately.clear();
        hourEnds = performance.now() + HOUR_MS;
      }
      const book = isScarce ? writtenLately : written;
      const all = (book.get(user) ?? 0) + size + LEAST;
      if (isScarce ? all > free * SHARE : all > LITTLE && free < all) {
        throw new NoRoomError('No room for more of one');
      }
      book.set(user, all);
    },
  };
}
