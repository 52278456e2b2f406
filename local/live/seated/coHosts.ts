import { z } from 'zod';
import { createRateLimit } from '@/local/api/rateLimit';
import { createDeclines } from '@/local/live/declines';
import type { LocalContext } from '@/local/service';
import { refuseOperation } from './refuseOperation';
import { id, nothing, operation, timeoutSeconds, type Operation } from './operation';
import type { SeatedRoom } from './records';
import type { SeatedRooms } from './rooms';
import type { Views } from './views';

const MOST_LINKED = 4;

/** Hosts link their rooms: everybody in them sees and hears all of the hosts. */
export function createCoHosts(
  { rooms: media, im }: LocalContext,
  rooms: SeatedRooms,
  views: Views,
  onPart: (room: SeatedRoom) => void,
): Record<string, Operation> {
  const event = (room: SeatedRoom, name: string, payload = {}) =>
    rooms.send(room.host, { store: 'CoHostStore', roomID: room.id, event: name, payload });

  /** The two hosts see at once that one asks the other; the rest only hears who is free. */
  const updateBoth = (from: SeatedRoom, to: SeatedRoom) => {
    rooms.scheduleUpdate(from);
    rooms.scheduleUpdate(to);
    rooms.updateHosts();
  };
  /** Ends a request, and tells whether it was still open. */
  const withdraw = (from: SeatedRoom, to: SeatedRoom): boolean => {
    clearTimeout(from.asked.get(to));
    const wasOpen = from.asked.delete(to);
    if (wasOpen) updateBoth(from, to);
    return wasOpen;
  };
  const giveUp = (from: SeatedRoom, to: SeatedRoom) => {
    if (!withdraw(from, to)) return;
    for (const room of [from, to]) {
      event(room, 'onCoHostRequestTimeout', { invitee: views.hostOf(to) });
    }
  };
  const tellMedia = (group: Iterable<SeatedRoom>) => {
    rooms.updateHosts();
    for (const room of group) {
      rooms.scheduleUpdate(room);
      for (const user of room.people) {
        rooms.admit(user).catch((error: unknown) => console.error('[seated] link', error));
      }
    }
  };

  function part(room: SeatedRoom) {
    onPart(room);
    const others = [...room.linked];
    room.linked.clear();
    for (const other of others) {
      other.linked.delete(room);
      const strangers = [
        ...[...room.people].map((user) => [other.media, user] as const),
        ...[...other.people].map((user) => [room.media, user] as const),
      ];
      for (const [name, user] of strangers) {
        media.remove(name, user).catch((error: unknown) => console.error('[seated] part', error));
      }
    }
    tellMedia([room, ...others]);
  }

  rooms.onLeaving((room, user) => {
    if (user !== room.host) return;
    part(room);
    for (const other of rooms.all()) {
      giveUp(other, room);
      giveUp(room, other);
    }
  });

  const askedBy = (host: string, fromID: string) => {
    const own = rooms.ownRoomOf(host);
    const from = rooms.find(fromID);
    if (!from || !withdraw(from, own)) refuseOperation('notAsked');
    return { own, from };
  };
  const isBusy = (room: SeatedRoom) =>
    room.linked.size > 0 || room.asked.size > 0 || rooms.all().some(({ asked }) => asked.has(room));
  const fromHost = z.object({ fromHostLiveID: id });

  /** Limits requests to the same host, since each covers a part of their picture. */
  const mayAsk = createRateLimit(5, 60_000);
  /** While one host asks, no other can: whoever was declined leaves them some time. */
  const declines = createDeclines();

  return {
    requestHostConnection: operation(
      z.object({ targetHostLiveID: id, timeout: timeoutSeconds }),
      (host, { targetHostLiveID, timeout }) => {
        const own = rooms.ownRoomOf(host);
        const target = rooms.find(targetHostLiveID) ?? refuseOperation('roomGone');
        if (im.people.hasBlocked(target.host, host)) refuseOperation('unwelcome');
        const isFull = own.linked.size + own.asked.size + 1 >= MOST_LINKED;
        if (own.seats.size > 1) refuseOperation('guestsHere');
        if (isFull) refuseOperation('allLinked');
        if (target === own || isBusy(target)) refuseOperation('busy');
        if (declines.isFresh(target.media, host)) refuseOperation('declined');
        if (!mayAsk(`${host} ${target.host}`)) refuseOperation('tooMuch');
        own.asked.set(
          target,
          setTimeout(() => giveUp(own, target), timeout * 1000),
        );
        updateBoth(own, target);
        event(target, 'onCoHostRequestReceived', { inviter: views.hostOf(own) });
      },
    ),
    /** Cancels the request to this room, or all open ones if none is named. */
    cancelHostConnection: operation(
      z.object({ targetHostLiveID: id.optional() }),
      (host, { targetHostLiveID }) => {
        const own = rooms.ownRoomOf(host);
        for (const to of [...own.asked.keys()]) {
          if (targetHostLiveID !== undefined && to.id !== targetHostLiveID) continue;
          withdraw(own, to);
          // The host who was asked gets the same event as after a timeout.
          event(to, 'onCoHostRequestTimeout', { invitee: views.hostOf(to) });
        }
      },
    ),
    acceptHostConnection: operation(fromHost, (host, { fromHostLiveID }) => {
      const { own, from } = askedBy(host, fromHostLiveID);
      const group = [...new Set([own, ...own.linked, from, ...from.linked])];
      // Nobody joins a group in which one host has blocked another, whoever accepted.
      const isUnwelcome = group.some((one) =>
        group.some((other) => im.people.hasBlocked(one.host, other.host)),
      );
      // More rooms have linked meanwhile, or a guest has a seat, who would be heard but not seen in the others.
      const isFull = group.length > MOST_LINKED || own.seats.size > 1 || from.seats.size > 1;
      if (isUnwelcome || isFull) {
        event(from, 'onCoHostRequestRejected');
        refuseOperation('noSeats');
      }
      for (const one of group) {
        for (const other of group) if (other !== one) one.linked.add(other);
      }
      tellMedia(group);
      event(from, 'onCoHostRequestAccepted');
    }),
    rejectHostConnection: operation(fromHost, (host, { fromHostLiveID }) => {
      const { own, from } = askedBy(host, fromHostLiveID);
      declines.add(own.media, from.host);
      event(from, 'onCoHostRequestRejected');
    }),
    exitHostConnection: operation(nothing, (host) => part(rooms.ownRoomOf(host))),
  };
}
