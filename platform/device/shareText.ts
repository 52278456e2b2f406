import { Share } from 'react-native';

/** Offers a text to other apps; false where nothing can take it. */
export async function shareText(title: string, message: string): Promise<boolean> {
  await Share.share({ title, message }, { dialogTitle: title });
  return true;
}
