import { queryOptions } from '@tanstack/react-query';
import { getUserProfileById } from '@/foundation/api/account/people';

const FRESH_MS = 5 * 60_000;

/** Anybody's public record, for a name and a picture in a list. */
export const userProfileQuery = (userId: string) =>
  queryOptions({
    queryKey: ['user', userId],
    queryFn: () => getUserProfileById(userId),
    staleTime: FRESH_MS,
  });
