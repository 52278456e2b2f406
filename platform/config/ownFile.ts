import { readNativeConfig } from './nativeConfig';

/** Nothing may stand between host and path that a browser would read otherwise. */
const HOST = /^\s*https?:\/\/([^/?#\\@\s]+?)(?::\d*)?(?:[/?#]|\s*$)/i;
const hostOf = (url: unknown) =>
  typeof url === 'string' ? HOST.exec(url)?.[1]?.toLowerCase() : undefined;

/**
 * Whether a picture or recording that another user sent lies on our own services. Any other host was chosen by its
 * sender, and would learn who looks at it, and when.
 */
export function isOwnFile(url: string): boolean {
  const host = hostOf(url);
  if (host === undefined) return false;
  const { API_BASE_URL, IM_SERVICE_URL, PUBLIC_PICTURE_BASE_URL, FILE_HOSTS } = readNativeConfig();
  const known = [API_BASE_URL, IM_SERVICE_URL, PUBLIC_PICTURE_BASE_URL].map(hostOf);
  // A list such as "files.example, cdn.example".
  const named = typeof FILE_HOSTS === 'string' ? FILE_HOSTS.toLowerCase().split(/[\s,]+/) : [];
  return ['localhost', '127.0.0.1', ...known, ...named].includes(host);
}
