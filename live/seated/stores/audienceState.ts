import * as z from 'zod/mini';
import { flag } from '@/foundation/schemas/schemas';
import { listField, numberField } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { liveUser } from './records';

/** From then on a room tells only some of its viewers. */
const ALL_LISTED = 100;

const viewer = z.extend(liveUser, { isAdministrator: flag });

const liveAudienceStore = createLiveStore('LiveAudienceStore', {
  audienceList: listField(viewer),
  audienceCount: numberField(),
});

interface OfViewer {
  liveID: string;
  userID: string;
}

const operations = {
  /** An administrator keeps order for the host, among viewers and guests. */
  setAdministrator: operation<OfViewer>('setAdministrator', { needs: ['userID'] }),
  revokeAdministrator: operation<OfViewer>('revokeAdministrator', { needs: ['userID'] }),
  kickUserOutOfRoom: operation<OfViewer>('kickUserOutOfRoom', { needs: ['userID'] }),
  disableSendMessage: operation<OfViewer & { isDisable: boolean }>('disableSendMessage', {
    needs: ['userID', 'isDisable'],
  }),
};

/** Who watches a room; its owner and administrators can act on them. */
export function useLiveAudienceState(liveID: string | null | undefined) {
  const { audienceList, audienceCount } = useLiveStore(liveAudienceStore, liveID);
  return {
    audienceList,
    audienceCount: audienceCount < ALL_LISTED ? audienceList.length : audienceCount,
    ...operations,
  };
}
