import { getLegalPageBaseUrl, readAppConfig } from '@/foundation/config/appConfig';

/** The link by which a friend comes in with this code. */
export function buildTaskCenterInviteLink(code: string): string {
  const base = String(readAppConfig().API_BASE_URL ?? '');
  const host = base.startsWith('https://') ? base.replace(/\/+$/, '') : getLegalPageBaseUrl();
  return `${host}/invite?code=${encodeURIComponent(code)}`;
}

/** Where people find us, as it is printed. */
export const ownSite = (): string => getLegalPageBaseUrl().replace(/^https?:\/\/|\/.*$/g, '');

const LONGEST = 22;
export const shortLink = (link: string): string =>
  link.length > LONGEST ? `${link.slice(0, LONGEST)}...` : link;
