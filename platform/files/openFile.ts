/*
 * Checks that the file is still there, then has Android show it under a content address with a
 * read grant, since other apps can't open the app's private paths.
 */
import { File } from 'expo-file-system';
import { getContentUriAsync } from 'expo-file-system/legacy';
import { startActivityAsync } from 'expo-intent-launcher';
import type { OpenFile } from './openFile.types';

const MAY_READ = 1;

export const openFile: OpenFile = async (uri, { type }) => {
  if (!new File(uri).exists) return 'missing';
  const data = await getContentUriAsync(uri);
  await startActivityAsync('android.intent.action.VIEW', { data, type, flags: MAY_READ });
  return 'opened';
};

export const sizeOfFile = async (uri: string): Promise<number> => new File(uri).size;
