import { USER_AVATAR_DEFAULT } from './defaultPictures';
import { wholeCharacters } from './wholeCharacters';

export interface AvatarColors {
  bg: string;
  fg: string;
}

const PALETTE: readonly [AvatarColors, AvatarColors, AvatarColors, AvatarColors] = [
  { bg: '#DCEDFF', fg: '#244977' },
  { bg: '#D2F3F5', fg: '#00555A' },
  { bg: '#F9E8D3', fg: '#643E00' },
  { bg: '#FFE2E4', fg: '#703038' },
];

/** The same text has the same colours on every device. */
export function avatarPalette(text: unknown): AvatarColors {
  let sum = 0;
  for (const character of String(text || '')) sum += character.charCodeAt(0);
  return PALETTE[Math.floor(((sum * 47) % 360) / 90)] ?? PALETTE[0];
}

/** The whole first character of a name, so that an emoji is never cut. */
export function avatarLetter(name: string | undefined): string {
  return wholeCharacters(name?.trim() ?? '')[0] ?? '';
}

/** The address of a picture, or of the default one when it can't be loaded. */
export function handleImageUrl(url: string | undefined): string {
  if (!url || !/^https?:\/\//i.test(url)) return USER_AVATAR_DEFAULT;
  if (!url.endsWith('.svg')) return url;
  const nameStart = url.lastIndexOf('/') + 1;
  return url.slice(0, nameStart) + url.slice(nameStart).toLowerCase().replace('.svg', '.png');
}
