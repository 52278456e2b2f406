import type { SeatedRoom } from './records';

/** The host has the first one. */
export const MOST_SEATS = 9;

/**
 * Where the next guest sits: where they wish to, if nobody does. Nowhere while other hosts fill the picture, or when
 * all seats are taken or locked.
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
