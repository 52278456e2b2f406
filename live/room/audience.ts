import type { Translate } from '@/foundation/i18n/texts';
import type { RoomState } from '@/platform/rooms/rooms.types';
import { liveDisplayName } from '../liveWords';

type People = Pick<RoomState, 'others'> & { me: { id: string } };

/** Everybody who watches: all in the room but its host. Who is on the way in has no id yet. */
export function watchingCount({ me, others }: People, anchorImUserId: string): number {
  return [me, ...others].filter(({ id }) => id !== '' && id !== anchorImUserId).length;
}

/** Their line is being built again, or their app was closed: the live waits for them for a while. */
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

/** Those whom the host can act on. */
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
