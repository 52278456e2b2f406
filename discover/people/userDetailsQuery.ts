import { queryOptions } from '@tanstack/react-query';
import { getUserProfileById } from '@/foundation/api/account/people';

/** A person's present name and description. Pages don't wait for it. */
export const userDetailsQuery = (userId: string) =>
  queryOptions({
    queryKey: ['social', 'person', userId],
    queryFn: () => getUserProfileById(userId),
    retry: false,
  });
