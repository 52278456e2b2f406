import * as z from 'zod/mini';
import { count } from '@/foundation/schemas/schemas';
import { list } from './fields';
import { createLiveEvents, createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { liveGift, liveUser } from './records';

const giftStore = createLiveStore('GiftStore', { usableGifts: list(liveGift) });

const giftEvents = createLiveEvents('GiftStore', {
  onReceiveGift: z.object({ gift: liveGift, sender: liveUser, count }),
});

const operations = {
  refreshUsableGifts: operation<{ liveID: string }>('refreshUsableGifts'),
  sendGift: operation<{ liveID: string; giftID: string; count: number }>('sendGift', {
    needs: ['liveID', 'giftID', 'count'],
  }),
  /** In which the gifts are named. */
  setLanguage: operation<{ liveID: string; language: 'zh-Hans' | 'en' }>('setLanguage', {
    needs: ['liveID', 'language'],
  }),
};

export const useGiftState = (liveID: string | null | undefined) => ({
  ...useLiveStore(giftStore, liveID),
  ...operations,
  addGiftListener: giftEvents(liveID),
});
