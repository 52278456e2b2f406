import { Alert, type AlertButton } from 'react-native';

/** The system's own dialog, for the time before the app can draw one. */
export function showSystemAlert(title: string, message: string, buttons?: AlertButton[]): void {
  Alert.alert(title, message, buttons);
}
