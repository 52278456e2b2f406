import * as z from 'zod/mini';
import { list, numbersById, record } from './fields';
import { createLiveEvents, createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { seatInfo } from './records';

const liveSeatStore = createLiveStore('LiveSeatStore', {
  seatList: list(seatInfo),
  /** The size of the picture in which every seat has its region. */
  canvas: record(z.object({ w: z.number(), h: z.number() })),
  speakingUsers: numbersById,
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
interface Unlocking extends OfSeated {
  /** Somebody's device is never turned on from afar: they may turn it on themselves again. */
  policy?: string;
}

const unlocking = {
  needs: ['userID' as const],
  sends: ({ policy, ...params }: Unlocking) => (policy ? { ...params, policy: 1 } : params),
};

const operations = {
  kickUserOutOfSeat: operation<OfSeated>('kickUserOutOfSeat', { needs: ['userID'] }),
  muteMicrophone: operation<OfRoom>('muteMicrophone'),
  unmuteMicrophone: operation<OfRoom>('unmuteMicrophone'),
  openRemoteCamera: operation<Unlocking>('openRemoteCamera', unlocking),
  closeRemoteCamera: operation<OfSeated>('closeRemoteCamera', { needs: ['userID'] }),
  openRemoteMicrophone: operation<Unlocking>('openRemoteMicrophone', unlocking),
  closeRemoteMicrophone: operation<OfSeated>('closeRemoteMicrophone', { needs: ['userID'] }),
};

export const useLiveSeatState = (liveID: string | null | undefined) => ({
  ...useLiveStore(liveSeatStore, liveID),
  ...operations,
  addLiveSeatEventListener: seatEvents(liveID),
});
