import { nativeMethod } from '@/platform/config/nativeMethods';
import { askPermission } from './permission';

/** Lets camera and microphone go on while the app is in the background, with a line that says so. */
export async function startLiveMediaForeground(
  title: string,
  message: string,
  mode: 'publisher' | 'viewer',
): Promise<void> {
  const start = nativeMethod('startLiveMediaService');
  if (!start) return;
  // Without it the service runs, too, but its line stays hidden.
  await askPermission().catch((error: unknown) => console.warn('[media] not asked', error));
  try {
    await start(title, message, mode);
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
