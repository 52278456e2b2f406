import type { LiveViewer } from '@/foundation/api/live/audience';
import type { LiveRemoteViewer } from '@/live/room/audience';

/** All viewers, each once: those that the service lists, then those that only the room has. */
export function mergeLiveViewers(
  listed: readonly LiveViewer[],
  remotes: readonly LiveRemoteViewer[],
): LiveViewer[] {
  const viewers = new Map(listed.map((viewer) => [viewer.imUserId, viewer]));
  for (const remote of remotes) {
    const known = viewers.get(remote.imUserId);
    if (known) {
      if (!known.name) viewers.set(remote.imUserId, { ...known, name: remote.name });
      continue;
    }
    const unknown = { joinedAt: null, onMic: false, isAnchor: false, isPublisher: false };
    viewers.set(remote.imUserId, { ...remote, ...unknown });
  }
  return [...viewers.values()];
}
