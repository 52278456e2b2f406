import { getLegalPageBaseUrl } from '@/foundation/config/appConfig';

/** The link by which a friend comes in with this code: a web page, which the host of the API needn't have. */
export const buildTaskCenterInviteLink = (code: string): string =>
  `${getLegalPageBaseUrl()}/invite?code=${encodeURIComponent(code)}`;

/** The address of our website, as printed on posters. */
export const ownSite = (): string => getLegalPageBaseUrl().replace(/^https?:\/\/|\/.*$/g, '');

const LONGEST = 22;
export const shortLink = (link: string): string =>
  link.length > LONGEST ? `${link.slice(0, LONGEST)}...` : link;
