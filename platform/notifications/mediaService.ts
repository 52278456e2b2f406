import { nativeMethod } from '@/platform/config/nativeMethods';

/** Lets camera and microphone go on while the app is in the background, with a line that says so. */
export async function startLiveMediaForeground(
  title: string,
  message: string,
  mode: 'publisher' | 'viewer',
): Promise<void> {
  try {
    await nativeMethod('startLiveMediaService')?.(title, message, mode);
  } catch (error) {
    console.warn('[media] foreground service not started', error);
  }
}

export async function stopLiveMediaForeground(): Promise<void> {
  try {
    await nativeMethod('stopLiveMediaService')?.();
  } catch (error) {
    console.warn('[media] foreground service not stopped', error);
  }
}
