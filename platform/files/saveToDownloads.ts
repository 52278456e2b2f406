import { Platform } from 'react-native';
import { nativeMethod } from '@/platform/config/nativeMethods';
import { mayWriteSharedStorage } from '@/platform/device/album';

/** From here on an app adds to the downloads without a question. */
const ANDROID_10 = 29;

const save = nativeMethod('saveToDownloads');

/**
 * Puts a copy of a local file among the phone's downloads; "refused" when the user doesn't allow it. In a
 * browser there is none: to open a file elsewhere saves it there.
 */
export const saveToDownloads =
  save &&
  (async (uri: string, name: string): Promise<'saved' | 'refused'> => {
    const isAllowed = Number(Platform.Version) >= ANDROID_10 || (await mayWriteSharedStorage());
    if (!isAllowed) return 'refused';
    await save(uri, name);
    return 'saved';
  });
