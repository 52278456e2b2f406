import { publicPicture } from '@/platform/config/publicPicture';

/** Stands for a person without a picture. */
export const USER_AVATAR_DEFAULT = publicPicture('user.png');
export const GROUP_AVATAR_DEFAULT = publicPicture('group.png');
/** The first picture of a new group, by its kind. */
export const GROUP_AVATAR_WORK = publicPicture('group-work.png');
export const GROUP_AVATAR_PUBLIC = publicPicture('group-public.png');
export const GROUP_AVATAR_MEETING = publicPicture('group-meeting.png');
export const GROUP_AVATAR_AVCHATROOM = publicPicture('group-live.png');
/** Stands for everyone in the list of people to mention. */
export const AVATAR_MENTION_ALL = publicPicture('everyone.png');
