import { t } from '@/foundation/i18n/texts';
import type { RoomNow } from '@/platform/rooms/rooms.types';
import { liveDisplayName } from '../liveWords';

type People = Pick<RoomNow, 'others'> & { me: { id: string } };

/** Everybody who watches: all in the room but its host, who may be on the way in. */
export function watchingCount({ me, others }: People, anchorImUserId: string): number {
  const isHost = ({ id }: { id: string }) => id === anchorImUserId;
  return [me, ...others].filter((person) => !isHost(person)).length;
}

export interface LiveRemoteViewer {
  imUserId: string;
  name: string;
}

/** Those whom the host can act on. */
export const remoteViewers = (
  { others }: Pick<People, 'others'>,
  anchorImUserId: string,
): LiveRemoteViewer[] =>
  others
    .filter(({ id }) => id !== '' && id !== anchorImUserId)
    .map(({ id, name }) => ({
      imUserId: id,
      name: liveDisplayName(name || id, t('live.common.viewer')),
    }));
