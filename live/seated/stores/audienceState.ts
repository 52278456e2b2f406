import { useStore } from '@/foundation/flow/store';
import { liveAudienceStore } from '@/platform/liveRooms/liveStates';
import { createStateEvents } from './liveEvents';
import { operation } from './operation';

/** With more viewers than this a room lists only some of them. */
const ALL_LISTED = 100;

interface OfViewer {
  liveID: string;
  userID: string;
}

const audienceEvents = createStateEvents(liveAudienceStore);

const operations = {
  /** The list comes by itself, in a crowd with a delay; this brings it at once. */
  fetchAudienceList: operation<{ liveID?: string }>('fetchAudienceList'),
  /** An administrator keeps order for the host, among viewers and guests. */
  setAdministrator: operation<OfViewer>('setAdministrator', { needs: ['userID'] }),
  revokeAdministrator: operation<OfViewer>('revokeAdministrator', { needs: ['userID'] }),
  kickUserOutOfRoom: operation<OfViewer>('kickUserOutOfRoom', { needs: ['userID'] }),
  disableSendMessage: operation<OfViewer & { isDisable: boolean }>('disableSendMessage', {
    needs: ['userID', 'isDisable'],
  }),
};

/** The viewers of a room, with the actions of its owner and administrators. */
export function useLiveAudienceState(liveID: string | null | undefined) {
  const { audienceList, audienceCount } = useStore(liveAudienceStore.of(liveID));
  return {
    audienceList,
    audienceCount: audienceCount < ALL_LISTED ? audienceList.length : audienceCount,
    ...operations,
    addAudienceListener: audienceEvents(liveID),
  };
}
