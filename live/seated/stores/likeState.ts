import * as z from 'zod/mini';
import { id } from '@/foundation/schemas/schemas';
import { numberField } from './fields';
import { createLiveEvents, createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';

const likeStore = createLiveStore('LikeStore', { totalLikeCount: numberField() });

const likeEvents = createLiveEvents('LikeStore', {
  onReceiveLikesMessage: z.object({ sender: z.object({ userID: id }) }),
});

const operations = {
  /** `count`: the taps since the last time. */
  sendLike: operation<{ liveID: string; count: number }>('sendLike'),
};

export const useLikeState = (liveID: string | null | undefined) => ({
  ...useLiveStore(likeStore, liveID),
  ...operations,
  addLikeListener: likeEvents(liveID),
});
