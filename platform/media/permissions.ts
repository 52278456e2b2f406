import { getRecordingPermissionsAsync, requestRecordingPermissionsAsync } from 'expo-audio';
import { getCameraPermissionsAsync, requestCameraPermissionsAsync } from 'expo-image-picker';

/** Asks only when the user has not answered yet; false also when the question itself fails. */
export async function requestMediaPermission(device: 'camera' | 'microphone'): Promise<boolean> {
  const ask =
    device === 'camera' ? requestCameraPermissionsAsync : requestRecordingPermissionsAsync;
  try {
    return (await ask()).granted;
  } catch {
    return false;
  }
}

/** Whether the app may use a device already; doesn't ask the user. */
export async function hasMediaPermission(device: 'camera' | 'microphone'): Promise<boolean> {
  const look = device === 'camera' ? getCameraPermissionsAsync : getRecordingPermissionsAsync;
  try {
    return (await look()).granted;
  } catch {
    return false;
  }
}
