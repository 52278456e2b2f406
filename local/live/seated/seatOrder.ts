import { z } from 'zod';
import type { LocalContext } from '@/local/service';
import { refuseOperation } from './refuseOperation';
import { MOST_SEATS } from './freeSeat';
import { operation, requireUnmuted, type Operation } from './operation';
import type { SeatedRoom } from './records';
import type { SeatedRooms } from './rooms';

/** The index of a guest's seat; the host's own (0) never changes. */
const guestSeat = z
  .number()
  .int()
  .min(1)
  .max(MOST_SEATS - 1);
const aboutSeat = z.object({ seatIndex: guestSeat });

/** Taking, locking and changing seats. */
export function createSeatOrder(
  { accounts }: Pick<LocalContext, 'accounts'>,
  rooms: SeatedRooms,
): Record<string, Operation> {
  const seatAt = (room: SeatedRoom, place: number) =>
    [...room.seats.values()].find(({ index }) => index === place);

  return {
    /** Guests may change to any free seat; a new one has to ask, unless they are an administrator. */
    takeSeat: operation(aboutSeat, (user, { seatIndex }) => {
      const room = rooms.roomOf(user);
      const isFree = !seatAt(room, seatIndex) && !room.locked.has(seatIndex);
      if (!isFree || room.linked.size > 0 || user === room.host) refuseOperation('noSeats');
      const own = room.seats.get(user);
      if (own) {
        own.index = seatIndex;
        rooms.scheduleUpdate(room);
      } else {
        rooms.ruledRoomOf(user);
        requireUnmuted(accounts, user);
        rooms.seatGuest(room, user, seatIndex);
      }
    }),
    lockSeat: operation(aboutSeat, (user, { seatIndex }) => {
      const room = rooms.ruledRoomOf(user);
      if (seatAt(room, seatIndex)) refuseOperation('seatTaken');
      room.locked.add(seatIndex);
      rooms.scheduleUpdate(room);
    }),
    unlockSeat: operation(aboutSeat, (user, { seatIndex }) => {
      const room = rooms.ruledRoomOf(user);
      room.locked.delete(seatIndex);
      rooms.scheduleUpdate(room);
    }),
    /** Moves a guest to another seat; a guest who sits there gets the old one. */
    moveUserToSeat: operation(
      z.object({ fromSeatIndex: guestSeat, toSeatIndex: guestSeat }),
      (user, { fromSeatIndex, toSeatIndex }) => {
        const room = rooms.ruledRoomOf(user);
        const moved = seatAt(room, fromSeatIndex) ?? refuseOperation('notSeated');
        if (room.locked.has(toSeatIndex)) refuseOperation('noSeats');
        const other = seatAt(room, toSeatIndex);
        if (other) other.index = fromSeatIndex;
        moved.index = toSeatIndex;
        rooms.scheduleUpdate(room);
      },
    ),
  };
}
