import type { SeatedRoom } from './records';

/** The host has the first one. */
export const MOST_SEATS = 9;

/** Where the next guest sits; nowhere while other hosts fill the picture, or when all seats are taken or locked. */
export function freeSeat({ seats, locked, linked }: SeatedRoom): number | undefined {
  if (linked.size > 0) return undefined;
  const taken = new Set([...seats.values()].map(({ index }) => index));
  for (let index = 1; index < MOST_SEATS; index += 1) {
    if (!taken.has(index) && !locked.has(index)) return index;
  }
  return undefined;
}
