import { confirmedChange } from '@/foundation/api/confirmedChange';
import {
  fetchSocialProfile,
  socialProfileQuery,
  toggleSocialFollow,
  type SocialFollowResult,
} from '@/foundation/api/social/people';
import { queryClient, restartReads } from '@/foundation/query/queryClient';
import { createAccountStore, perAccount, whileSignedIn } from '@/foundation/session/perAccount';

interface FollowChange extends SocialFollowResult {
  userId: string;
}

/** The newest one; lists of people and posts show it in their rows. */
export const followChange = createAccountStore<FollowChange | null>(null);

/** So long the lists of a service may lag behind what the user has changed. */
const LAG_MS = 5 * 60_000;
const changedFollows = perAccount(() => new Map<string, { following: boolean; at: number }>());

/**
 * Whether the user follows a person, of whom a service says `told`, or null if it says nothing: what the user has just
 * changed counts before it.
 */
export function followStateOf(userId: string, told: boolean | null): boolean | null {
  const change = changedFollows()?.get(userId);
  const isNewer = change && (told === null || Date.now() - change.at < LAG_MS);
  return isNewer ? change.following : told;
}

/** Updates a person's follow state and follower count on all pages. */
export function setSocialFollowState(userId: string, result: SocialFollowResult): void {
  const { following, followerCount } = result;
  const { queryKey } = socialProfileQuery(userId);
  queryClient.setQueryData(
    queryKey,
    (profile) =>
      profile && { ...profile, following, followerCount: followerCount ?? profile.followerCount },
  );
  restartReads(queryKey);
  changedFollows()?.set(userId, { following, at: Date.now() });
  followChange.set({ userId, ...result });
}

/** Follows or unfollows a person. Undefined once the session has ended. */
export async function followOrUnfollow(
  userId: string,
  isFollowing: boolean,
): Promise<SocialFollowResult | undefined> {
  const isHere = whileSignedIn();
  const result = await confirmedChange(
    () => toggleSocialFollow(userId, isFollowing),
    async () => {
      const { following, followerCount } = await fetchSocialProfile(userId);
      return following === isFollowing
        ? undefined
        : { following, followerCount, reward: undefined };
    },
  );
  if (!isHere()) return undefined;
  setSocialFollowState(userId, result);
  return result;
}
