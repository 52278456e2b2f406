import { setBackgroundColorAsync } from 'expo-system-ui';
import { Appearance } from 'react-native';

/** Makes system surfaces (keyboard, dialogs) follow the app's own choice of light or dark. */
export function setAppearance(choice: 'light' | 'dark' | 'system'): void {
  Appearance.setColorScheme(choice === 'system' ? 'unspecified' : choice);
}

/** What shows wherever the app doesn't draw, as while the keyboard comes up or pages slide. */
export function setGround(colour: string): void {
  setBackgroundColorAsync(colour).catch((error: unknown) => console.warn('[theme] ground', error));
}
