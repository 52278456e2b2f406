import { Linking } from 'react-native';

/** Whether some app on the device takes this link; false too when the system can't tell. */
export async function canOpenLink(url: string): Promise<boolean> {
  return Linking.canOpenURL(url).catch(() => false);
}

/** Hands a link to the system; false when nothing opened. */
export async function openLink(url: string): Promise<boolean> {
  return Linking.openURL(url).then(
    () => true,
    () => false,
  );
}
