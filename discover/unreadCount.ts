import { queryOptions } from '@tanstack/react-query';
import { vornaClientHeaders } from '@/foundation/api/headers';
import { asNumber } from '@/foundation/api/records';
import { resultOf, sendJson, withinTime } from '@/foundation/api/transport';
import { queryClient } from '@/foundation/query/queryClient';
import { accessToken } from '@/foundation/session/accessToken';

const PATH = '/api/social/notifications/unread-count';
const whole = (count: number) => (Number.isFinite(count) ? Math.max(0, Math.trunc(count)) : 0);

/** How often others have answered, liked or followed the user since they last looked. */
export const discoverUnreadQuery = queryOptions({
  queryKey: ['discover', 'unreadCount'],
  async queryFn() {
    const headers = vornaClientHeaders(accessToken());
    const answer = await withinTime(20_000, 'request timeout', (signal) =>
      sendJson(PATH, { headers, signal }),
    );
    return whole(asNumber(resultOf(answer, 'failure.request').count) ?? 0);
  },
  refetchOnWindowFocus: 'always',
});

export const setDiscoverUnreadCount = (count: number): void =>
  void queryClient.setQueryData(discoverUnreadQuery.queryKey, whole(count));
