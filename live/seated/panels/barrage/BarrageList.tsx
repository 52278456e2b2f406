import type { RoomPerson } from '../roomPerson';

export interface BarrageListProps {
  liveID: string;
  /** Their lines carry a badge. */
  ownerID?: string;
  /** Somebody else's line was tapped. */
  onPerson?(person: RoomPerson): void;
}

/** What is said in the room, the newest below. As wide as its place, and 190 high. */
export function BarrageList(_props: BarrageListProps) {
  return null;
}
