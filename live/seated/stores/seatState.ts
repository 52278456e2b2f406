import * as z from 'zod/mini';
import { listField, recordField } from './fields';
import { createLiveEvents, createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { seatInfo } from './records';

const liveSeatStore = createLiveStore('LiveSeatStore', {
  seatList: listField(seatInfo),
  /** The size of the picture in which every seat has its region. */
  canvas: recordField(z.object({ w: z.number(), h: z.number() })),
});

/** The owner has changed what somebody's own devices may do. */
const seatEvents = createLiveEvents('LiveSeatStore', {
  onLocalCameraOpenedByAdmin: z.unknown(),
  onLocalCameraClosedByAdmin: z.unknown(),
  onLocalMicrophoneOpenedByAdmin: z.unknown(),
  onLocalMicrophoneClosedByAdmin: z.unknown(),
});

interface OfRoom {
  liveID: string;
}
interface OfSeated extends OfRoom {
  userID: string;
}

interface OfSeat extends OfRoom {
  /** From 1; the host's own is 0. */
  seatIndex: number;
}

const operations = {
  /** Guests change to a free one. Others ask first, unless they are administrators. */
  takeSeat: operation<OfSeat>('takeSeat', { needs: ['seatIndex'] }),
  /** Nobody sits down there. */
  lockSeat: operation<OfSeat>('lockSeat', { needs: ['seatIndex'] }),
  unlockSeat: operation<OfSeat>('unlockSeat', { needs: ['seatIndex'] }),
  /** Two guests change places. */
  moveUserToSeat: operation<OfRoom & { fromSeatIndex: number; toSeatIndex: number }>(
    'moveUserToSeat',
    { needs: ['fromSeatIndex', 'toSeatIndex'] },
  ),
  kickUserOutOfSeat: operation<OfSeated>('kickUserOutOfSeat', { needs: ['userID'] }),
  muteMicrophone: operation<OfRoom>('muteMicrophone'),
  unmuteMicrophone: operation<OfRoom>('unmuteMicrophone'),
  /** Nobody's camera is turned on from afar: they may turn it on themselves again. */
  openRemoteCamera: operation<OfSeated>('openRemoteCamera', { needs: ['userID'] }),
  closeRemoteCamera: operation<OfSeated>('closeRemoteCamera', { needs: ['userID'] }),
  openRemoteMicrophone: operation<OfSeated>('openRemoteMicrophone', { needs: ['userID'] }),
  closeRemoteMicrophone: operation<OfSeated>('closeRemoteMicrophone', { needs: ['userID'] }),
};

export const useLiveSeatState = (liveID: string | null | undefined) => ({
  ...useLiveStore(liveSeatStore, liveID),
  ...operations,
  addLiveSeatEventListener: seatEvents(liveID),
});
