import { queryOptions } from '@tanstack/react-query';
import { fetchUnreadNotificationCount } from '@/foundation/api/social/notifications';
import { queryClient } from '@/foundation/query/queryClient';

/** The number of new comments, likes and followers since the user last looked. */
export const discoverUnreadQuery = queryOptions({
  queryKey: ['discover', 'unreadCount'],
  queryFn: ({ signal }) => fetchUnreadNotificationCount(signal),
  refetchOnWindowFocus: 'always',
});

export const refreshDiscoverUnreadCount = (): void =>
  void queryClient.invalidateQueries({ queryKey: discoverUnreadQuery.queryKey });
