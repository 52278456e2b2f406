import * as z from 'zod/mini';
import { useStore } from '@/foundation/flow/store';
import { likeStore } from '@/platform/liveRooms/liveStates';
import { id } from '@/foundation/schemas/schemas';
import { createLiveEvents } from './liveEvents';
import { operation } from './operation';

const likeEvents = createLiveEvents('LikeStore', {
  onReceiveLikesMessage: z.object({ sender: z.object({ userID: id }) }),
});

const operations = {
  /** `count`: the taps since the last time. */
  sendLike: operation<{ liveID: string; count: number }>('sendLike'),
};

export const useLikeState = (liveID: string | null | undefined) => ({
  ...useStore(likeStore.of(liveID)),
  ...operations,
  addLikeListener: likeEvents(liveID),
});
