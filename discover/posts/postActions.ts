import { hasAnswer } from '@/foundation/api/idempotentCall';
import {
  deleteSocialPost,
  fetchSocialPost,
  toggleSocialLike,
  updateSocialPostVisibility,
} from '@/foundation/api/social/posts';
import type { PostVisibility, SocialPost } from '@/foundation/api/social/posts.types';
import { errorReason } from '@/foundation/errors/errorReason';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { t } from '@/foundation/i18n/texts';
import { whileHere } from '@/foundation/session/perAccount';
import { followOrUnfollow } from '@/foundation/people/follow';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { showSocialRewardToast } from '@/tasks/rewards/socialReward';
import { changePost, countPostsAgain, forgetPost } from './changePosts';
import { askFirst } from './tellFailure';

/** Posts whose last like or unlike had no answer: the next one could take it back. */
const unsure = new Set<string>();

/** The heart changes when the service has answered: a second tap before would take it back. */
export const toggleLike = singleFlight(
  async ({ id, likedByMe: isLiked }: SocialPost): Promise<void> => {
    const isHere = whileHere();
    if (unsure.has(id)) {
      const { likedByMe, likeCount } = await fetchSocialPost(id);
      unsure.delete(id);
      if (isHere()) changePost(id, { likedByMe, likeCount });
      if (likedByMe !== isLiked) return;
    }
    const { liked, likeCount, reward } = await toggleSocialLike(id).catch((error: unknown) => {
      if (!hasAnswer(error)) unsure.add(id);
      throw error;
    });
    if (!isHere()) return;
    changePost(id, { likedByMe: liked, likeCount });
    showSocialRewardToast(reward, 'like');
  },
  ({ id }) => id,
);

const confirmUnfollow = (): Promise<boolean> =>
  askFirst({
    title: 'discover.unfollow',
    message: 'discover.unfollowQuestion',
    yes: 'discover.unfollow',
  });

/** Asks before it stops following. */
export const toggleFollow = singleFlight(
  async (userId: string, isFollowing: boolean): Promise<void> => {
    if (isFollowing && !(await confirmUnfollow())) return;
    const result = await followOrUnfollow(userId, isFollowing);
    if (result) showSocialRewardToast(result.reward, 'follow');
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
export async function deletePost({ id, author }: SocialPost): Promise<boolean> {
  const isSure = await askFirst({
    title: 'discover.deleteQuestion',
    message: 'discover.deleteHint',
    yes: 'discover.deletePost',
  });
  if (!isSure) return false;
  await deleteSocialPost(id).catch((error: unknown) => {
    // It is gone already: that is what was wished for.
    if (errorReason(error) !== 'notFound') throw error;
  });
  forgetPost(id);
  countPostsAgain(author.userId);
  return true;
}
