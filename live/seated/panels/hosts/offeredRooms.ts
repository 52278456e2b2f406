import type { CoHost, LiveInfo } from '@/platform/liveRooms/records';

/** The rooms whose hosts can be invited: without the user's own, and those already linked. */
export function offeredRooms(
  rooms: readonly LiveInfo[],
  ownID: string | undefined,
  linked: readonly CoHost[],
): LiveInfo[] {
  const linkedRooms = new Set(linked.map(({ liveID }) => liveID));
  return rooms.filter(
    ({ liveID, liveOwner }) => liveOwner.userID !== ownID && !linkedRooms.has(liveID),
  );
}
