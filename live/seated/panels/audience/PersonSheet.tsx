import type { RoomPerson } from '../roomPerson';

export interface PersonSheetProps {
  visible: boolean;
  liveID: string;
  person: RoomPerson | null;
  /** Below the name, such as the id of the room. */
  about?: string;
  /** Who looks owns the room. */
  canRemove?: boolean;
  onClose(): void;
  onBlocked?(userID: string): void;
  /** Where there is a way to report somebody. */
  onReport?(userID: string): void;
}

/** Anybody in the room, the host included, with what can be done about them. */
export function PersonSheet(_props: PersonSheetProps) {
  return null;
}
