import { queryOptions } from '@tanstack/react-query';
import { fetchUnreadNotificationCount } from '@/foundation/api/social/notifications';
import { queryClient } from '@/foundation/query/queryClient';

/** How often others have answered, liked or followed the user since they last looked. */
export const discoverUnreadQuery = queryOptions({
  queryKey: ['discover', 'unreadCount'],
  queryFn: ({ signal }) => fetchUnreadNotificationCount(signal),
  refetchOnWindowFocus: 'always',
});

export const refreshDiscoverUnreadCount = (): void =>
  void queryClient.invalidateQueries({ queryKey: discoverUnreadQuery.queryKey });
