import type { SeatedRoom } from './records';

/** The seats of a room, with the host's own, which is the first. */
export const MOST_SEATS = 9;

/**
 * The seat for the next guest: the wished one if it is free, else the first free one. Undefined while rooms are linked,
 * or when all seats are taken or locked.
 */
export function freeSeat(
  { seats, locked, linked }: SeatedRoom,
  wished?: number,
): number | undefined {
  if (linked.size > 0) return undefined;
  const taken = new Set([...seats.values()].map(({ index }) => index));
  const free = Array.from({ length: MOST_SEATS - 1 }, (_, before) => before + 1).filter(
    (index) => !taken.has(index) && !locked.has(index),
  );
  return free.find((index) => index === wished) ?? free[0];
}
