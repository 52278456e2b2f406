import { statfsSync } from 'node:fs';

/** Bytes. Files leave so much on the disk, so that people can still write to each other. */
export const KEPT_FREE = 300 * 1024 * 1024;
/** Out of that, one account takes this part in an hour at most: more than anybody says, and little of the whole. */
const SHARE = 1 / 500;
const HOUR_MS = 3_600_000;
/** What a short message takes besides its words. */
const LEAST = 500;
/** Whoever has written no more leaves enough to others on any disk. */
const LITTLE = 1024 * 1024;

/** As the disk itself says it, so that everybody who reads such errors knows it. */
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
  /** Since the start. */
  const written = new Map<string, number>();
  /** In this hour, while the disk is nearly full: what somebody has written before is not held against them. */
  const writtenLately = new Map<string, number>();
  let hourEnds = 0;
  return {
    /** Fails once somebody has written more than they leave to others. */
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
