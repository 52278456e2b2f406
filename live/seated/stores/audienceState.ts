import { list, number } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { liveUser } from './records';

/** From then on a room tells only some of its viewers. */
const ALL_LISTED = 100;

const liveAudienceStore = createLiveStore('LiveAudienceStore', {
  audienceList: list(liveUser),
  audienceCount: number(),
});

interface OfViewer {
  liveID: string;
  userID: string;
}

const operations = {
  kickUserOutOfRoom: operation<OfViewer>('kickUserOutOfRoom', { needs: ['userID'] }),
  disableSendMessage: operation<OfViewer & { isDisable: boolean }>('disableSendMessage', {
    needs: ['userID', 'isDisable'],
  }),
};

/** Who watches a room; its owner can act on them. */
export function useLiveAudienceState(liveID: string | null | undefined) {
  const { audienceList, audienceCount } = useLiveStore(liveAudienceStore, liveID);
  return {
    audienceList,
    audienceCount: audienceCount < ALL_LISTED ? audienceList.length : audienceCount,
    ...operations,
  };
}
