import { useEffect } from 'react';
import * as z from 'zod/mini';
import { useStore } from '@/foundation/flow/store';
import { liveRooms } from '@/platform/liveRooms/liveRooms';
import { liveSeatStore } from '@/platform/liveRooms/liveStates';
import { createLiveEvents } from './liveEvents';
import { operation } from './operation';

/** The room's owner has allowed or forbidden this user's camera or microphone. */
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
  /** Locks a free seat, so that nobody can take it. */
  lockSeat: operation<OfSeat>('lockSeat', { needs: ['seatIndex'] }),
  unlockSeat: operation<OfSeat>('unlockSeat', { needs: ['seatIndex'] }),
  /** Swaps two guests. */
  moveUserToSeat: operation<OfRoom & { fromSeatIndex: number; toSeatIndex: number }>(
    'moveUserToSeat',
    { needs: ['fromSeatIndex', 'toSeatIndex'] },
  ),
  kickUserOutOfSeat: operation<OfSeated>('kickUserOutOfSeat', { needs: ['userID'] }),
  muteMicrophone: operation<OfRoom>('muteMicrophone'),
  unmuteMicrophone: operation<OfRoom>('unmuteMicrophone'),
  /** Allows the camera again; it isn't turned on, which only the person can do. */
  openRemoteCamera: operation<OfSeated>('openRemoteCamera', { needs: ['userID'] }),
  closeRemoteCamera: operation<OfSeated>('closeRemoteCamera', { needs: ['userID'] }),
  openRemoteMicrophone: operation<OfSeated>('openRemoteMicrophone', { needs: ['userID'] }),
  closeRemoteMicrophone: operation<OfSeated>('closeRemoteMicrophone', { needs: ['userID'] }),
};

export function useLiveSeatState(liveID: string | null | undefined) {
  const room = liveSeatStore.of(liveID);
  return {
    seatList: useStore(room, ({ seatList }) => seatList),
    canvas: useStore(room, ({ canvas }) => canvas),
    ...operations,
    addLiveSeatEventListener: seatEvents(liveID),
  };
}

/** Apart from the other seat data, since it changes with every word. */
export function useSpeakingUsers(liveID: string | null | undefined) {
  useEffect(() => liveRooms.followSpeakers(), []);
  return useStore(liveSeatStore.of(liveID), ({ speakingUsers }) => speakingUsers);
}
