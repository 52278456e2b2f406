/** Somebody in a live room, as far as the panels show them. */
export interface RoomPerson {
  userID: string;
  userName?: string;
  nickname?: string;
  avatarURL?: string;
}

export const nameOf = ({ userName, nickname, userID }: RoomPerson): string =>
  userName || nickname || userID;
