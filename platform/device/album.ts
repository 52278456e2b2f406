import { Asset } from 'expo-media-library';
import { PermissionsAndroid, Platform } from 'react-native';
import type { SaveToAlbum } from './album.types';

/** Android 10 still writes the old way. */
const FIRST_LEVEL_WITHOUT_PERMISSION = 30;

/** Old systems ask the user before an app may write into shared storage; false when refused. */
export async function mayWriteSharedStorage(): Promise<boolean> {
  if (Number(Platform.Version) >= FIRST_LEVEL_WITHOUT_PERMISSION) return true;
  const permission = PermissionsAndroid.PERMISSIONS.WRITE_EXTERNAL_STORAGE;
  if (await PermissionsAndroid.check(permission)) return true;
  return (await PermissionsAndroid.request(permission)) === PermissionsAndroid.RESULTS.GRANTED;
}

/** Undefined on a device without an album. */
export const saveToAlbum: SaveToAlbum | undefined =
  typeof Asset?.create === 'function'
    ? async (uri) => {
        await Asset.create(uri.startsWith('/') ? `file://${uri}` : uri);
      }
    : undefined;

/** Saves a new photo to the album, also if the app doesn't use it. */
export async function keepTakenPhoto(uri: string): Promise<void> {
  if (await mayWriteSharedStorage()) await saveToAlbum?.(uri, { type: 'photo' });
}
