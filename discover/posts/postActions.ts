import {
  deleteSocialPost,
  socialProfileQuery,
  toggleSocialFollow,
  toggleSocialLike,
  updateSocialPostVisibility,
  type PostVisibility,
  type SocialPost,
} from '@/foundation/api/social';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { t } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { whileHere } from '@/foundation/session/perAccount';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { showSocialRewardToast } from '@/tasks/rewards/socialReward';
import { changePost, forgetPost, markFollowed } from './knownPosts';
import { askFirst } from './tellFailure';

/** The heart changes when the service has answered: a second tap before would take it back. */
export const toggleLike = singleFlight(
  async (postId: string): Promise<void> => {
    const isHere = whileHere();
    const { liked, likeCount, reward } = await toggleSocialLike(postId);
    if (!isHere()) return;
    changePost(postId, { likedByMe: liked, likeCount });
    showSocialRewardToast(reward, 'like');
  },
  (postId) => postId,
);

export const confirmUnfollow = (): Promise<boolean> =>
  askFirst({
    title: 'discover.unfollow',
    message: 'discover.unfollowQuestion',
    yes: 'discover.unfollow',
  });

/** Resolves with whether the person is followed now; asks before it stops following. */
export const toggleFollow = singleFlight(
  async (userId: string, isFollowing: boolean): Promise<boolean> => {
    const isHere = whileHere();
    if (isFollowing && !(await confirmUnfollow())) return isFollowing;
    const { reward, following, followerCount } = await toggleSocialFollow(userId, isFollowing);
    if (!isHere()) return following;
    markFollowed(userId, following);
    queryClient.setQueryData(
      socialProfileQuery(userId).queryKey,
      (profile) => profile && { ...profile, following, followerCount },
    );
    showSocialRewardToast(reward, 'follow');
    return following;
  },
  (userId) => userId,
);

export async function setVisibility(post: SocialPost, wanted: PostVisibility): Promise<void> {
  if (wanted === post.visibility) return;
  const { visibility } = await updateSocialPostVisibility(post.id, wanted);
  changePost(post.id, { visibility });
  showToast({ type: 'success', text1: t('discover.visibilityUpdated') });
}

/** True when the post is gone. */
export async function deletePost({ id }: SocialPost): Promise<boolean> {
  const isSure = await askFirst({
    title: 'discover.deleteQuestion',
    message: 'discover.deleteHint',
    yes: 'discover.deletePost',
  });
  if (!isSure) return false;
  await deleteSocialPost(id);
  forgetPost(id);
  return true;
}
