import { requestRecordingPermissionsAsync } from 'expo-audio';
import { requestCameraPermissionsAsync } from 'expo-image-picker';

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
