import * as Haptics from 'expo-haptics';
import { Vibration } from 'react-native';

export function successFeedback(): void {
  Haptics.notificationAsync(Haptics.NotificationFeedbackType.Success).catch(() => undefined);
}

/** Felt without being looked at. */
export const vibrate = (milliseconds: number): void => Vibration.vibrate(milliseconds);
