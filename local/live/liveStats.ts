import type { LocalContext } from '@/local/service';
import type { LiveRooms } from './liveRooms';
import type { Live } from './records';

export type LiveStats = ReturnType<typeof createLiveStats>;

/** Likes and viewers of lives, counted here because the host's phone may have been away for some time. */
export function createLiveStats({ store, rooms }: LocalContext, { all, watching }: LiveRooms) {
  /** New likes of each live, which are not stored yet. */
  const likes = new Map<string, number>();
  const stopHearing = rooms.onLiked?.((room, more) => {
    likes.set(room, (likes.get(room) ?? 0) + more);
  });

  /** Stores the likes and viewer counts of all lives together, since crowds send many likes. */
  function keep(): void {
    for (const live of all('live')) {
      const more = likes.get(live.id) ?? 0;
      const here = watching(live);
      if (more === 0 && here <= live.mostWatching) continue;
      store.run(
        'UPDATE lives SET likes = likes + ?, mostWatching = MAX(mostWatching, ?) WHERE id = ?',
        ...[more, here, live.id],
      );
    }
    likes.clear();
  }

  return {
    keep,
    soFar(id: string) {
      keep();
      const live = store.get<Live>('SELECT * FROM lives WHERE id = ?', id);
      if (!live) return undefined;
      return { ms: Date.now() - live.startedAt, likes: live.likes, watching: live.mostWatching };
    },
    close: () => stopHearing?.(),
  };
}
