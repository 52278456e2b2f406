import type { LiveUser } from '../stores/records';

export const nameOf = ({ userName, nickname, userID }: Omit<LiveUser, 'avatarURL'>): string =>
  userName || nickname || userID;
