import * as Haptics from 'expo-haptics';
import { Vibration } from 'react-native';

export function successFeedback(): void {
  Haptics.notificationAsync(Haptics.NotificationFeedbackType.Success).catch(() => undefined);
}

/** A vibration, which the user feels without looking. */
export const vibrate = (milliseconds: number): void => Vibration.vibrate(milliseconds);
