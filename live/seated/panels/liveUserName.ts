import type { LiveUser } from '../stores/records';

export const liveUserName = ({ userName, nickname, userID }: Omit<LiveUser, 'avatarURL'>): string =>
  userName || nickname || userID;
