import type { LiveUser } from '@/platform/liveRooms/records';

export const liveUserName = ({ userName, nickname, userID }: Omit<LiveUser, 'avatarURL'>): string =>
  userName || nickname || userID;
