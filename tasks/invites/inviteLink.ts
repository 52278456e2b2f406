import { getLegalPageBaseUrl } from '@/foundation/config/appConfig';

/** The link by which a friend comes in with this code, on the host of our pages. */
export const buildTaskCenterInviteLink = (code: string): string =>
  `${getLegalPageBaseUrl()}/invite?code=${encodeURIComponent(code)}`;

export const hostOf = (link: string): string => link.replace(/^https?:\/\/|\/.*$/g, '');

const LONGEST = 22;
export const shortLink = (link: string): string =>
  link.length > LONGEST ? `${link.slice(0, LONGEST)}...` : link;
