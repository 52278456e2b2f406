import { useQuery } from '@tanstack/react-query';
import { socialProfileQuery } from '@/foundation/api/social/people';
import { followOrUnfollow } from '@/foundation/people/follow';
import { queryClient } from '@/foundation/query/queryClient';
import type { TellFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';

/** Changes the button at once, and back if it fails. */
async function toggleHostFollow(hostId: string): Promise<void> {
  const { queryKey } = socialProfileQuery(hostId);
  await queryClient.cancelQueries({ queryKey });
  const before = queryClient.getQueryData(queryKey);
  const isFollowing = before?.following ?? false;
  queryClient.setQueryData(queryKey, { followerCount: null, ...before, following: !isFollowing });
  try {
    await followOrUnfollow(hostId, isFollowing);
  } catch (error) {
    if (before) queryClient.setQueryData(queryKey, before);
    else queryClient.removeQueries({ queryKey });
    throw error;
  }
}

/** The button that follows the host of a live or a replay; does nothing without the host's id. */
export function useHostFollow(hostId: string | null | undefined, failure: TellFailure) {
  const { data } = useQuery({ ...socialProfileQuery(hostId ?? ''), enabled: !!hostId });
  const action = useAction(toggleHostFollow, failure);
  return {
    isFollowing: data?.following ?? false,
    followers: data?.followerCount ?? null,
    isBusy: action.isRunning,
    toggle: () => hostId && void action.run(hostId),
  };
}
