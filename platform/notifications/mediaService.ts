import { nativeMethod } from '@/platform/config/nativeMethods';
import { askPermission } from './permission';

interface Line {
  title: string;
  message: string;
  mode: 'publisher' | 'viewer';
}
/** The phone has one service for a call and a live, which can run at the same time; the newest names it. */
const running = new Map<'call' | 'live', Line>();

async function show({ title, message, mode }: Line): Promise<void> {
  try {
    await nativeMethod('startLiveMediaService')?.(title, message, mode);
  } catch (error) {
    console.warn('[media] foreground service not started', error);
  }
}

/** Keeps the camera and microphone running while the app is in the background, with a notification that says so. */
export async function startLiveMediaForeground(what: 'call' | 'live', line: Line): Promise<void> {
  if (!nativeMethod('startLiveMediaService')) return;
  running.delete(what);
  running.set(what, line);
  // Without it the service runs, too, but its line stays hidden.
  await askPermission().catch((error: unknown) => console.warn('[media] not asked', error));
  if (running.get(what) === line) await show(line);
}

export async function stopLiveMediaForeground(what: 'call' | 'live'): Promise<void> {
  if (!running.delete(what)) return;
  const other = [...running.values()].at(-1);
  if (other) return show(other);
  try {
    await nativeMethod('stopLiveMediaService')?.();
  } catch (error) {
    console.warn('[media] foreground service not stopped', error);
  }
}
