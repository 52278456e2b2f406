import { useStore } from '@/foundation/flow/store';
import { liveStates } from '@/platform/liveRooms/liveStates';
import { operation } from './operation';

/** From then on a room tells only some of its viewers. */
const ALL_LISTED = 100;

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
  const { audienceList, audienceCount } = useStore(liveStates.LiveAudienceStore.of(liveID));
  return {
    audienceList,
    audienceCount: audienceCount < ALL_LISTED ? audienceList.length : audienceCount,
    ...operations,
  };
}
