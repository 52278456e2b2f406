import {
  socialProfileQuery,
  toggleSocialFollow,
  type SocialFollowResult,
} from '@/foundation/api/social/people';
import { queryClient } from '@/foundation/query/queryClient';
import { createAccountStore, perAccount, whileSignedIn } from '@/foundation/session/perAccount';

interface FollowChange extends SocialFollowResult {
  userId: string;
}

/** The newest one; lists of people and posts show it in their rows. */
export const followChange = createAccountStore<FollowChange | null>(null);

const changedFollows = perAccount(() => new Map<string, boolean>());
/** Whether the user has followed or unfollowed a person in this session; undefined for neither. */
export const followStateOf = (userId: string): boolean | undefined => changedFollows()?.get(userId);

/** Updates a person's follow state and follower count on all pages. */
export function setSocialFollowState(userId: string, result: SocialFollowResult): void {
  const { following, followerCount } = result;
  queryClient.setQueryData(
    socialProfileQuery(userId).queryKey,
    (profile) =>
      profile && { ...profile, following, followerCount: followerCount ?? profile.followerCount },
  );
  changedFollows()?.set(userId, following);
  followChange.set({ userId, ...result });
}

/** Follows or unfollows a person. Undefined once the session has ended. */
export async function followOrUnfollow(
  userId: string,
  isFollowing: boolean,
): Promise<SocialFollowResult | undefined> {
  const isHere = whileSignedIn();
  const result = await toggleSocialFollow(userId, isFollowing);
  if (!isHere()) return undefined;
  setSocialFollowState(userId, result);
  return result;
}
