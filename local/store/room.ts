import { statfsSync } from 'node:fs';

/** Bytes. Whoever has written no more is never asked how much is left. */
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

/** Keeps one account from filling the disk with words: nobody else could write any more. */
export function createRoom(folder: string, freeOn = freeBytes) {
  /** Since the start. */
  const written = new Map<string, number>();
  return {
    /** Fails once somebody has written more than is left for all others. */
    take(user: string, size: number): void {
      const all = (written.get(user) ?? 0) + size;
      if (all > LITTLE && freeOn(folder) < all) throw new NoRoomError('No room for more of one');
      written.set(user, all);
    },
  };
}
