import { setBackgroundColorAsync } from 'expo-system-ui';
import { Appearance } from 'react-native';

/** Makes system surfaces (keyboard, dialogs) follow the app's own choice of light or dark. */
export function setAppearance(choice: 'light' | 'dark' | 'system'): void {
  Appearance.setColorScheme(choice === 'system' ? 'unspecified' : choice);
}

/** The background behind the app, which shows while the keyboard opens or pages slide. */
export function setGround(colour: string): void {
  setBackgroundColorAsync(colour).catch((error: unknown) => console.warn('[theme] ground', error));
}
