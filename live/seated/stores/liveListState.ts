import * as z from 'zod/mini';
import { listField, recordField, textField } from './fields';
import { createLiveEvents, createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { liveInfo, type LiveInfo } from './records';

export const liveListStore = createLiveStore('LiveListStore', {
  liveList: listField(liveInfo),
  /** Where the next page begins; empty after the last one. */
  liveListCursor: textField(),
  /** The room in which somebody is, as its host or as a viewer. */
  currentLive: recordField(liveInfo),
});

const addLiveListListener = createLiveEvents('LiveListStore', {
  /** 1: by its host, 2: by moderation, 3: its host was away for too long, 4: we were. */
  onLiveEnded: z.object({ reason: z.catch(z.number(), 0) }),
  onKickedOutOfLive: z.unknown(),
})();

/** What the form of a new live says about it. */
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

const clearLiveSession = () => liveListStore.clear(null);

const operations = {
  fetchLiveList: operation<{ cursor: string; count: number }>('fetchLiveList'),
  createLive: operation<{ liveInfo: NewLive }>('createLive'),
  /** Of the one that runs; what is left out stays. */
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
  ...useLiveStore(liveListStore, null),
  ...operations,
  clearLiveSession,
  addLiveListListener,
});
