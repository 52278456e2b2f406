/*
 * Turns viewers into guests on seats. A request waits in room.applicants until the host answers,
 * the viewer cancels or leaves, or its timer runs out; all these paths go through withdraw, which
 * alone removes a request here and stops its timer. A seat then holds both what its owner may use
 * and what is on. Scheduled updates show changes to the whole room, while event tells just the
 * person concerned.
 */
import { z } from 'zod';
import type { LocalContext } from '@/local/service';
import { createDeclines } from '@/local/live/declines';
import { refuseOperation } from './refuseOperation';
import { freeSeat } from './freeSeat';
import {
  aboutPerson,
  nothing,
  operation,
  timeoutSeconds,
  requireUnmuted,
  type Operation,
} from './operation';
import type { Seat, SeatedRoom } from './records';
import type { SeatedRooms } from './rooms';

const MOST_WAITING = 50;

type Right = 'mayUseMicrophone' | 'mayUseCamera';

/** Viewers' requests for seats, their leaving, and the devices that they may use there. */
export function createSeats(
  { accounts, deeds, im }: Pick<LocalContext, 'accounts' | 'deeds' | 'im'>,
  rooms: SeatedRooms,
): { silence(user: string): void; operations: Record<string, Operation> } {
  const declines = createDeclines();
  const event = (room: SeatedRoom, user: string, store: string, name: string, payload = {}) =>
    rooms.send(user, { store, roomID: room.id, event: name, payload });

  // True only if there was a request, so callers can tell a real withdrawal from a late one. For
  // somebody without a request clearTimeout gets undefined and does nothing.
  const withdraw = (room: SeatedRoom, user: string): boolean => {
    clearTimeout(room.applicants.get(user)?.patience);
    const wasThere = room.applicants.delete(user);
    if (wasThere) rooms.scheduleUpdate(room);
    return wasThere;
  };
  // When the host goes, nobody is left to answer, so all requests are dropped along with their
  // timers, which would otherwise still fire.
  rooms.onLeaving((room, user) => {
    withdraw(room, user);
    if (user !== room.host) return;
    for (const applicant of [...room.applicants.keys()]) withdraw(room, applicant);
  });

  const seatOf = (room: SeatedRoom, user: string): Seat =>
    room.seats.get(user) ?? refuseOperation('notSeated');
  /** False for somebody whose seat is free already, as when guest and host end it at the same time. */
  const stand = (room: SeatedRoom, user: string): boolean => {
    if (user === room.host) refuseOperation('notSeated');
    // Of two calls for the same guest only the first finds a seat, so rights change once and
    // takeOff sends one event.
    const wasSeated = room.seats.delete(user);
    if (wasSeated) rooms.updateRights(room, user);
    return wasSeated;
  };

  function apply(user: string, seatIndex: number, seconds: number) {
    const room = rooms.roomOf(user);
    requireUnmuted(accounts, user);
    if (im.people.hasBlocked(room.host, user)) refuseOperation('unwelcome');
    if (declines.isFresh(room.media, user)) refuseOperation('declined');
    const isFull = room.applicants.size >= MOST_WAITING;
    // A room linked to others takes no guests, and somebody seated can't ask again; both get the
    // same answer as a full list.
    if (room.linked.size > 0 || room.seats.has(user) || isFull) refuseOperation('noSeats');
    // An earlier request of the same user goes first, timer included; that timer would otherwise
    // end the new request too early.
    withdraw(room, user);
    const giveUp = () => {
      withdraw(room, user);
      event(room, user, 'CoGuestStore', 'onGuestApplicationNoResponse', { reason: 0 });
    };
    room.applicants.set(user, { seatIndex, patience: setTimeout(giveUp, seconds * 1000) });
    rooms.scheduleUpdate(room);
  }

  // The wished seat is looked up before withdraw deletes the entry. A lack of seats is refused
  // before that too, so the request keeps waiting and the host can still accept it later.
  function decide(host: string, user: string, isAccept: boolean) {
    const room = rooms.ownRoomOf(host);
    const seat = freeSeat(room, room.applicants.get(user)?.seatIndex);
    if (isAccept && seat === undefined) refuseOperation('noSeats');
    // An answer after the timeout, or a second answer, finds no entry and ends here, before anyone
    // is seated or told.
    if (!withdraw(room, user)) refuseOperation('notAsked');
    if (isAccept && seat !== undefined) {
      rooms.seatGuest(room, user, seat);
    } else {
      // apply looks this up by the same pair of media and user, and refuses while the decline is
      // fresh.
      declines.add(room.media, user);
    }
    event(room, user, 'CoGuestStore', 'onGuestApplicationResponded', { isAccept });
  }

  const takeOff = (room: SeatedRoom, user: string) => {
    if (stand(room, user)) event(room, user, 'CoGuestStore', 'onKickedOffSeat');
  };

  /** Forbids a guest's device or allows it again; then it stays off until its owner turns it on. */
  const setRight = (right: Right, isAllowed: boolean, name: string) =>
    operation(aboutPerson, (host, { userID }) => {
      const room = rooms.ruledRoomOf(host, userID);
      const seat = seatOf(room, userID);
      if (seat[right] === isAllowed) return;
      seat[right] = isAllowed;
      // A forbidden device also goes off at once, which keeps the rule that neither is on without
      // its right.
      if (!isAllowed) seat[right === 'mayUseCamera' ? 'isCameraOn' : 'isMicrophoneOn'] = false;
      rooms.updateRights(room, userID);
      event(room, userID, 'LiveSeatStore', name);
    });

  const operations: Record<string, Operation> = {
    applyForSeat: operation(
      z.object({ seatIndex: z.number().int().default(-1), timeout: timeoutSeconds }),
      (user, { seatIndex, timeout }) => apply(user, seatIndex, timeout),
    ),
    cancelApplication: operation(nothing, (user) => void withdraw(rooms.roomOf(user), user)),
    acceptApplication: operation(aboutPerson, (host, { userID }) => decide(host, userID, true)),
    rejectApplication: operation(aboutPerson, (host, { userID }) => decide(host, userID, false)),
    disconnect: operation(nothing, (user) => void stand(rooms.roomOf(user), user)),
    kickUserOutOfSeat: operation(aboutPerson, (host, { userID }) => {
      takeOff(rooms.ruledRoomOf(host, userID), userID);
    }),
    openRemoteCamera: setRight('mayUseCamera', true, 'onLocalCameraOpenedByAdmin'),
    closeRemoteCamera: setRight('mayUseCamera', false, 'onLocalCameraClosedByAdmin'),
    openRemoteMicrophone: setRight('mayUseMicrophone', true, 'onLocalMicrophoneOpenedByAdmin'),
    closeRemoteMicrophone: setRight('mayUseMicrophone', false, 'onLocalMicrophoneClosedByAdmin'),
    /** Takes the state of a user's own microphone, camera and screen. */
    reportDevices: operation(
      z.object({
        isMicrophoneOn: z.boolean(),
        isCameraOn: z.boolean(),
        isScreenOn: z.boolean().default(false),
      }),
      (user, { isMicrophoneOn, isCameraOn, isScreenOn }) => {
        const room = rooms.placeOf(user);
        const seat = room?.seats.get(user);
        if (!room || !seat) return;
        seat.isMicrophoneOn = isMicrophoneOn && seat.mayUseMicrophone;
        seat.isCameraOn = isCameraOn && seat.mayUseCamera;
        // Follows the accepted camera, not the reported one: with camera and screen both reported
        // on but mayUseCamera false, both end up off.
        seat.isScreenOn = isScreenOn && seat.isCameraOn;
        if (seat.isCameraOn && user === room.host) deeds.recordDeed(user, 'live', room.media);
        rooms.scheduleUpdate(room);
        // Linked rooms show this room's host among their own seats, so they need the new state as
        // well.
        for (const other of room.linked) rooms.scheduleUpdate(other);
      },
    ),
  };
  return {
    operations,
    /** Takes a muted user off their seat, or declines their request; they stay as a viewer. */
    silence(user) {
      // service.ts ends a muted host's own room before it calls this, since stand refuses hosts.
      // Unlike decide, this path adds nothing to declines.
      const room = rooms.placeOf(user);
      if (room?.seats.has(user)) takeOff(room, user);
      else if (room && withdraw(room, user)) {
        event(room, user, 'CoGuestStore', 'onGuestApplicationResponded', { isAccept: false });
      }
    },
  };
}
