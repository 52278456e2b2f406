import type { Translate } from '@/foundation/i18n/texts';
import type { RoomState } from '@/platform/rooms/rooms.types';
import { liveDisplayName } from '@/live/liveWords';

type People = Pick<RoomState, 'others'> & { me: { id: string } };

/** The number of viewers: everybody in the room but the host. People who are still joining have no id yet. */
export function watchingCount({ me, others }: People, anchorImUserId: string): number {
  return [me, ...others].filter(({ id }) => id !== '' && id !== anchorImUserId).length;
}

/** The host is reconnecting, or their app was closed: the live waits for them for a while. */
export const isHostAway = (
  { connectionState, others }: Pick<RoomState, 'connectionState' | 'others'>,
  anchorImUserId: string,
): boolean =>
  connectionState === 'here' &&
  anchorImUserId !== '' &&
  (others.find(({ id }) => id === anchorImUserId)?.isAway ?? true);

export interface LiveRemoteViewer {
  imUserId: string;
  name: string;
}

/** The viewers that the host can manage. */
export const remoteViewers = (
  { others }: Pick<People, 'others'>,
  anchorImUserId: string,
  t: Translate,
): LiveRemoteViewer[] =>
  others
    .filter(({ id }) => id !== '' && id !== anchorImUserId)
    .map(({ id, name }) => ({
      imUserId: id,
      name: liveDisplayName(name || id, t('live.common.viewer')),
    }));
