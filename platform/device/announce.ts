import { AccessibilityInfo } from 'react-native';

/** Says something to whoever has the screen read aloud, once that voice is free. */
export const announce = (words: string): void =>
  AccessibilityInfo.announceForAccessibilityWithOptions(words, { queue: true });
