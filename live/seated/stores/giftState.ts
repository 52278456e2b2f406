import * as z from 'zod/mini';
import { useStore } from '@/foundation/flow/store';
import { giftStore } from '@/platform/liveRooms/liveStates';
import { liveGift, liveUser } from '@/platform/liveRooms/records';
import { createLiveEvents } from './liveEvents';
import { operation } from './operation';

const receivedGift = z.object({
  gift: liveGift,
  sender: liveUser,
  count: z.catch(z.number(), 1),
});
export type ReceivedGift = z.infer<typeof receivedGift>;

const giftEvents = createLiveEvents('GiftStore', { onReceiveGift: receivedGift });

export const refreshUsableGifts = operation<{ liveID: string }>('refreshUsableGifts');

export const sendGift = operation<{ liveID: string; giftID: string; count: number }>('sendGift', {
  needs: ['liveID', 'giftID', 'count'],
});

export const useGiftState = (liveID: string | null | undefined) => ({
  ...useStore(giftStore.of(liveID)),
  addGiftListener: giftEvents(liveID),
});
