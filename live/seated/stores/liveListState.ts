import * as z from 'zod/mini';
import { useStore } from '@/foundation/flow/store';
import { liveListStore } from '@/platform/liveRooms/liveStates';
import type { LiveInfo } from '@/platform/liveRooms/records';
import { createLiveEvents } from './liveEvents';
import { operation } from './operation';

const addLiveListListener = createLiveEvents('LiveListStore', {
  /** 1: ended by its host, 2: by moderation, 3: the host was away for too long, 4: this device was. */
  onLiveEnded: z.object({ reason: z.catch(z.number(), 0) }),
  onKickedOutOfLive: z.unknown(),
})();

/** The fields of a new live. */
export type NewLive = Pick<
  LiveInfo,
  | 'liveID'
  | 'liveName'
  | 'isPublicVisible'
  | 'isSeatEnabled'
  | 'seatMode'
  | 'seatLayoutTemplateID'
  | 'keepOwnerOnSeat'
> & { coverURL?: string };

/** Keeps the list of rooms, for a user who returns to it. */
const clearLiveSession = () => liveListStore.change(null, { currentLive: null });

const operations = {
  fetchLiveList: operation<{ cursor: string; count: number }>('fetchLiveList'),
  createLive: operation<{ liveInfo: NewLive }>('createLive'),
  /** Changes the running live; omitted fields stay. */
  updateLiveInfo: operation<{ liveID: string } & Partial<Pick<LiveInfo, 'liveName' | 'coverURL'>>>(
    'updateLiveInfo',
    { needs: ['liveID'] },
  ),
  joinLive: operation<{ liveID: string }>('joinLive', { needs: ['liveID'] }),
  leaveLive: operation('leaveLive', { after: clearLiveSession }),
  /** A room that is gone already counts as ended. */
  endLive: operation('endLive', { after: clearLiveSession }),
};

export const useLiveListState = () => ({
  ...useStore(liveListStore.of(null)),
  ...operations,
  clearLiveSession,
  addLiveListListener,
});
