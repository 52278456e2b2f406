import { Asset } from 'expo-asset';
import { isOwnFile } from '@/platform/config/ownFile';
import { serviceAddress } from '@/platform/config/serviceAddress';
import { stickerName } from './stickerNames';
import { STICKER_GROUPS } from './stickerPictures';

const pictures = new Map<string, number>(
  STICKER_GROUPS.flatMap((group) => Object.entries(group.pictures)),
);

/** The picture of a sticker, named by its key or by a whole address. */
export function stickerUrl(data: string): string {
  if (!data || isOwnFile(data)) return data;
  const own = pictures.get(stickerName(data));
  if (own !== undefined) return Asset.fromModule(own).uri;
  // A sticker of a newer build.
  const name = data.replace(/[^\w@.-]/g, '');
  return `${serviceAddress().api}/stickers/${name.endsWith('.png') ? name : `${name}@2x.png`}`;
}
