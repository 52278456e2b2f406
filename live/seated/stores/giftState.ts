import * as z from 'zod/mini';
import { count, id, listOf, text } from '@/foundation/schemas/schemas';
import { listField } from './fields';
import { createLiveEvents, createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { liveUser } from './records';

const liveGift = z.object({
  giftID: id,
  name: text,
  iconURL: text,
  /** Its animation, if it has one. */
  resourceURL: text,
  coins: count,
});
export type LiveGift = z.infer<typeof liveGift>;

const receivedGift = z.object({
  gift: liveGift,
  sender: liveUser,
  count: z.catch(z.number(), 1),
});
export type ReceivedGift = z.infer<typeof receivedGift>;

const giftStore = createLiveStore('GiftStore', {
  /** One after another, or by kind. */
  usableGifts: listField(z.union([liveGift, z.object({ giftList: listOf(liveGift) })])),
});

const giftEvents = createLiveEvents('GiftStore', { onReceiveGift: receivedGift });

export const refreshUsableGifts = operation<{ liveID: string }>('refreshUsableGifts');

export const sendGift = operation<{ liveID: string; giftID: string; count: number }>('sendGift', {
  needs: ['liveID', 'giftID', 'count'],
});

export const useGiftState = (liveID: string | null | undefined) => ({
  ...useLiveStore(giftStore, liveID),
  addGiftListener: giftEvents(liveID),
});
