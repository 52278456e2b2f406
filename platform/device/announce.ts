import { AccessibilityInfo } from 'react-native';

/** Has a screen reader say a text, after what it is saying now. */
export const announce = (words: string): void =>
  AccessibilityInfo.announceForAccessibilityWithOptions(words, { queue: true });
