import * as z from 'zod/mini';
import { useStore } from '@/foundation/flow/store';
import { coGuestStore } from '@/platform/liveRooms/liveStates';
import { flag } from '@/foundation/schemas/schemas';
import { liveUser } from '@/platform/liveRooms/records';
import { createLiveEvents } from './liveEvents';
import { operation } from './operation';

export const GuestApplicationNoResponseReason = { TIMEOUT: 0 } as const;
/** The code of a failed application in a room without seats for guests. */
export const CoGuestErrorCode = { NOT_SUPPORT: 100006 } as const;

const guestEvents = createLiveEvents('CoGuestStore', {
  onGuestApplicationResponded: z.object({ isAccept: flag }),
  onGuestApplicationNoResponse: z.object({ reason: z.catch(z.number(), 0) }),
  onKickedOffSeat: z.unknown(),
  /** `user` is the host who has sent the invitation, or withdrawn it. */
  onSeatInvitationReceived: z.object({ user: liveUser }),
  onSeatInvitationEnded: z.object({ user: liveUser }),
});
const hostEvents = createLiveEvents('CoGuestStore', {
  /** An invitation without an answer counts as rejected. */
  onSeatInvitationAnswered: z.object({ user: liveUser, isAccept: flag }),
});

interface OfGuest {
  liveID: string;
  userID: string;
}

interface OfInviter {
  liveID: string;
  inviterID: string;
}

const operations = {
  /** `seatIndex` -1 asks for any free seat, as does one that is taken by then; `timeout` is in seconds. */
  applyForSeat: operation<{ liveID: string; seatIndex: number; timeout: number }>('applyForSeat'),
  cancelApplication: operation<{ liveID: string }>('cancelApplication'),
  acceptApplication: operation<OfGuest>('acceptApplication', { needs: ['userID'] }),
  rejectApplication: operation<OfGuest>('rejectApplication', { needs: ['userID'] }),
  inviteToSeat: operation<OfGuest>('inviteToSeat', { needs: ['userID'] }),
  cancelInvitation: operation<{ liveID: string; inviteeID: string }>('cancelInvitation', {
    needs: ['inviteeID'],
  }),
  acceptInvitation: operation<OfInviter>('acceptInvitation', { needs: ['inviterID'] }),
  rejectInvitation: operation<OfInviter>('rejectInvitation', { needs: ['inviterID'] }),
  /** The guest leaves the seat, and stays in the room. */
  disconnect: operation<{ liveID: string }>('disconnect'),
};

/** The seats of guests beside the host, with the requests and invitations for them. */
export const useCoGuestState = (liveID: string | null | undefined) => ({
  ...useStore(coGuestStore.of(liveID)),
  ...operations,
  addCoGuestGuestListener: guestEvents(liveID),
  addCoGuestHostListener: hostEvents(liveID),
});
