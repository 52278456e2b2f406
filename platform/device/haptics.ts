import * as Haptics from 'expo-haptics';
import { Vibration } from 'react-native';

/** A short tap under the finger; a device without it stays silent. */
export function tapFeedback(): void {
  Haptics.impactAsync(Haptics.ImpactFeedbackStyle.Light).catch(() => undefined);
}

export function successFeedback(): void {
  Haptics.notificationAsync(Haptics.NotificationFeedbackType.Success).catch(() => undefined);
}

/** Felt without being looked at. */
export const vibrate = (milliseconds: number): void => Vibration.vibrate(milliseconds);
