import { z } from 'zod';
import type { LocalContext } from '@/local/service';
import { refuseOperation } from './refuseOperation';
import { freeSeat } from './freeSeat';
import {
  aboutPerson,
  id,
  operation,
  timeoutSeconds,
  requireUnmuted,
  type Operation,
} from './operation';
import type { SeatedRoom } from './records';
import type { SeatedRooms } from './rooms';
import type { Views } from './views';

const ofHost = z.object({ inviterID: id });

/** Hosts ask viewers to sit down beside them. */
export function createInvitations(
  { accounts, im }: Pick<LocalContext, 'accounts' | 'im'>,
  rooms: SeatedRooms,
  views: Views,
): Record<string, Operation> {
  const tell = (room: SeatedRoom, to: string, event: string, about: string, isAccept?: boolean) =>
    rooms.send(to, {
      ...{ store: 'CoGuestStore', roomID: room.id, event },
      payload: { user: views.user(about), isAccept },
    });
  const withdraw = (room: SeatedRoom, user: string): boolean => {
    clearTimeout(room.invited.get(user));
    const wasOpen = room.invited.delete(user);
    if (wasOpen) rooms.scheduleUpdate(room);
    return wasOpen;
  };
  rooms.onLeaving((room, user) => {
    for (const guest of user === room.host ? [...room.invited.keys()] : [user]) {
      withdraw(room, guest);
    }
  });
  function answer(user: string, inviter: string, isAccept: boolean) {
    const room = rooms.roomOf(user);
    if (isAccept) requireUnmuted(accounts, user);
    if (room.host !== inviter || !withdraw(room, user)) refuseOperation('notAsked');
    const seat = isAccept ? freeSeat(room) : undefined;
    if (seat !== undefined) {
      rooms.seatGuest(room, user, seat);
    }
    tell(room, room.host, 'onSeatInvitationAnswered', user, seat !== undefined);
    if (isAccept && seat === undefined) refuseOperation('noSeats');
  }

  return {
    inviteToSeat: operation(
      aboutPerson.extend({ timeout: timeoutSeconds }),
      (host, { userID, timeout }) => {
        const room = rooms.ownRoomOf(host);
        if (!room.people.has(userID) || room.seats.has(userID)) refuseOperation('notHere');
        if (im.people.hasBlocked(userID, host)) refuseOperation('unwelcome');
        if (freeSeat(room) === undefined) refuseOperation('noSeats');
        withdraw(room, userID);
        const giveUp = () => {
          withdraw(room, userID);
          tell(room, userID, 'onSeatInvitationEnded', host);
          tell(room, host, 'onSeatInvitationAnswered', userID, false);
        };
        room.invited.set(userID, setTimeout(giveUp, timeout * 1000));
        rooms.scheduleUpdate(room);
        tell(room, userID, 'onSeatInvitationReceived', host);
      },
    ),
    cancelInvitation: operation(z.object({ inviteeID: id }), (host, { inviteeID }) => {
      const room = rooms.ownRoomOf(host);
      if (withdraw(room, inviteeID)) tell(room, inviteeID, 'onSeatInvitationEnded', host);
    }),
    acceptInvitation: operation(ofHost, (user, { inviterID }) => answer(user, inviterID, true)),
    rejectInvitation: operation(ofHost, (user, { inviterID }) => answer(user, inviterID, false)),
  };
}
