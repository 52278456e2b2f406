import { readNativeConfig } from './nativeConfig';

/** Address of a picture that every phone can load, such as a new group's first one. */
export function publicPicture(name: string): string {
  const { PUBLIC_PICTURE_BASE_URL, API_BASE_URL } = readNativeConfig();
  const base = PUBLIC_PICTURE_BASE_URL || API_BASE_URL;
  return `${typeof base === 'string' ? base.replace(/\/+$/, '') : ''}/pictures/${name}`;
}
