import { Appearance } from 'react-native';

/** Makes system surfaces (keyboard, dialogs) follow the app's own choice of light or dark. */
export function setAppearance(choice: 'light' | 'dark' | 'system'): void {
  Appearance.setColorScheme(choice === 'system' ? 'unspecified' : choice);
}
