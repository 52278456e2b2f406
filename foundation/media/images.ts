import { mayWriteSharedStorage, saveToAlbum } from '@/platform/device/album';
import { shareImage } from '@/platform/device/share';
import type { ShareOptions } from '@/platform/device/share.types';

type SaveFailure = 'permission_denied' | 'camera_unavailable' | 'save_failed';

/** Why a picture is not in the album; screens turn `code` into their own words. */
export class SaveImageError extends Error {
  override name = 'SaveImageError';

  constructor(
    readonly code: SaveFailure,
    message: string = code,
  ) {
    super(message);
  }
}

/** The size of evidence pictures: small text on them stays readable. */
export const EVIDENCE = { edge: 2560, quality: 0.8 };

/** Puts a local picture into the device's album. */
export const saveImageToAlbum = (uri: string): Promise<void> => save(uri, 'photo');
export const saveVideoToAlbum = (uri: string): Promise<void> => save(uri, 'video');

async function save(uri: string, type: 'photo' | 'video'): Promise<void> {
  if (!(await mayWriteSharedStorage())) throw new SaveImageError('permission_denied');
  if (!saveToAlbum) throw new SaveImageError('camera_unavailable');
  try {
    await saveToAlbum(uri, { type });
  } catch (error) {
    throw new SaveImageError('save_failed', error instanceof Error ? error.message : undefined);
  }
}

/** Opens the share dialog for a local picture. */
export function shareLocalImage(uri: string, options: ShareOptions = {}): Promise<void> {
  return shareImage(uri, options);
}
