import { withTimeout } from '@/foundation/flow/withTimeout';
import type { PushPermission } from './permission.types';

const ANSWER_LIMIT_MS = 15_000;

export const hasPermission = async () => Notification.permission === 'granted';

/** The browser's question may stay open for as long as the user likes; a late yes still counts. */
export async function askPermission(): Promise<PushPermission> {
  if (Notification.permission === 'default') {
    await withTimeout(Notification.requestPermission(), ANSWER_LIMIT_MS).catch(() => undefined);
  }
  return Notification.permission === 'granted' ? 'granted' : 'denied';
}
