import { Linking } from 'react-native';

/** Whether some app on the device takes this link; false too when the system can't tell. */
export async function canOpenLink(url: string): Promise<boolean> {
  return Linking.canOpenURL(url).catch(() => false);
}

/** Opens a link that is still being loaded. Fails when loading fails. */
export const openComingLink = async (coming: Promise<string>): Promise<boolean> =>
  openLink(await coming);

/** Hands a link to the system; false when nothing opened. */
export async function openLink(url: string): Promise<boolean> {
  return Linking.openURL(url).then(
    () => true,
    () => false,
  );
}
