import { queryOptions } from '@tanstack/react-query';
import { getUserProfileById } from '@/foundation/api/account/people';

/** How somebody is called now, and what they say of themselves. Nobody waits for it. */
export const userDetailsQuery = (userId: string) =>
  queryOptions({
    queryKey: ['social', 'person', userId],
    queryFn: () => getUserProfileById(userId),
    retry: false,
  });
