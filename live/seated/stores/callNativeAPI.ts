import { TimeoutError, withTimeout } from '@/foundation/flow/withTimeout';
import { liveRooms } from '@/platform/liveRooms/liveRooms';

/** Without a `code` there was no answer: the device has refused, or the rooms can't be reached. */
export type NativeLiveApiResult =
  | { success: true; data?: unknown; code: number }
  | { success: false; error: string; code?: number; isUnreachable?: boolean };

const PATIENCE_MS = 30_000;

/** Never fails by itself: every outcome is a result. */
export async function callNativeAPI(
  api: string,
  params: Record<string, unknown>,
): Promise<NativeLiveApiResult> {
  const patience = new AbortController();
  try {
    const asked = liveRooms.callAPI({ api, params }, patience.signal);
    const { code, message, data } = await withTimeout(asked, PATIENCE_MS, () => {
      patience.abort();
      return new TimeoutError(`Request timeout after ${PATIENCE_MS}ms`);
    });
    if (code === 0) return { success: true, data, code };
    return { success: false, error: message || 'Unknown error', code };
  } catch (error) {
    const message = error instanceof Error ? error.message : '';
    const isUnreachable = error instanceof TimeoutError;
    return { success: false, error: message || 'Request failed', isUnreachable };
  }
}
