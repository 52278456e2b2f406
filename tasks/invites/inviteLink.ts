import { getLegalPageBaseUrl } from '@/foundation/config/appConfig';

/** The link by which a friend comes in with this code: a web page, which the host of the API needn't have. */
export const buildTaskCenterInviteLink = (code: string): string =>
  `${getLegalPageBaseUrl()}/invite?code=${encodeURIComponent(code)}`;

/** Where people find us, as it is printed. */
export const ownSite = (): string => getLegalPageBaseUrl().replace(/^https?:\/\/|\/.*$/g, '');

const LONGEST = 22;
export const shortLink = (link: string): string =>
  link.length > LONGEST ? `${link.slice(0, LONGEST)}...` : link;
