import type { CoHost, LiveInfo } from '@/platform/liveRooms/records';

/** The rooms whose hosts can be asked: neither one's own, nor those that are linked already. */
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
