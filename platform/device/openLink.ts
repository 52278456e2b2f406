import { Linking } from 'react-native';

/** Whether some app on the device takes this link; false too when the system can't tell. */
export async function canOpenLink(url: string): Promise<boolean> {
  return Linking.canOpenURL(url).catch(() => false);
}

/** For a link that is asked for at the tap. Fails as the asking does. */
export const openComingLink = async (coming: Promise<string>): Promise<boolean> =>
  openLink(await coming);

/** Hands a link to the system; false when nothing opened. */
export async function openLink(url: string): Promise<boolean> {
  return Linking.openURL(url).then(
    () => true,
    () => false,
  );
}
