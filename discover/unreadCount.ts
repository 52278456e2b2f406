import { vornaClientHeaders } from '@/foundation/api/headers';
import { asNumber } from '@/foundation/api/records';
import { resultOf, sendJson, withinTime } from '@/foundation/api/transport';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { createStore } from '@/foundation/flow/store';

/** How often others have answered, liked or followed the user since they last looked. */
export const discoverUnreadCount = createStore(0);

export const setDiscoverUnreadCount = (count: number): void =>
  discoverUnreadCount.set(Number.isFinite(count) ? Math.max(0, Math.trunc(count)) : 0);

const PATH = '/api/social/notifications/unread-count';
const requests = latestOnly();

/** Without a token there is nobody to have news for. A count that can't be had stays as it is. */
export async function refreshDiscoverUnreadCount(accessToken?: string): Promise<void> {
  const isLatest = requests.begin();
  if (!accessToken) return setDiscoverUnreadCount(0);
  try {
    const headers = vornaClientHeaders(accessToken);
    const answer = await withinTime(20_000, 'request timeout', (signal) =>
      sendJson(PATH, { headers, signal }),
    );
    const count = asNumber(resultOf(answer, 'failure.request').count);
    if (isLatest()) setDiscoverUnreadCount(count ?? 0);
  } catch (error) {
    console.warn('[Discover] unread count not read', error);
  }
}
