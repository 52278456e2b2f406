/*
 * Turns the reward that comes back from a social action into a toast, or into the kind of dialog
 * for a post. Credited points are told at once, while rewards under review share one throttle
 * across likes, comments, reposts and follows. The boolean result tells the caller whether a toast
 * was shown.
 */
import type { SocialTaskReward } from '@/foundation/api/social/reward';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';

export type SocialRewardAction = 'like' | 'comment' | 'repost' | 'follow';

const SHOWN_MS = 2000;
/** Likes in quick succession show this notice only once. */
const REVIEW_TOAST_THROTTLE_MS = 5000;
/**
 * Zero lets the first notice through, as the clock is far past 5000 by then.
 */
let lastReviewAt = 0;

const TITLES: Record<SocialRewardAction, PlainTextKey> = {
  like: 'taskCenter.reward.liked',
  comment: 'taskCenter.reward.commented',
  repost: 'taskCenter.reward.reposted',
  follow: 'taskCenter.reward.followed',
};

const titleOf = ({ taskCode }: SocialTaskReward, action: SocialRewardAction) =>
  action === 'follow' && taskCode === 'follow_designated'
    ? t('taskCenter.reward.followedDesignated')
    : t(TITLES[action]);

function showReviewToast(title: string): void {
  const reviewText = t('common.rewardUnderReview');
  const props = { title, review: true, reviewText };
  showToast({ type: 'reward', position: 'top', visibilityTime: SHOWN_MS, props });
}

/** Shows the reward of an action; false when there is none, so that the caller may show its own text. */
export function showSocialRewardToast(
  reward: SocialTaskReward | null | undefined,
  action: SocialRewardAction,
): boolean {
  if (!reward) return false;
  const title = titleOf(reward, action);
  if (reward.status === 'credited' && reward.points > 0) {
    const amount = t('taskCenter.reward.amount', { points: reward.points });
    const props = { title, amount };
    showToast({ type: 'reward', position: 'top', visibilityTime: SHOWN_MS, props });
    return true;
  }
  // After a notice at 10000, one at 14999 is dropped and one at 15000 is shown. Being throttled
  // returns false, just like having no reward.
  if (reward.status !== 'review' || Date.now() - lastReviewAt < REVIEW_TOAST_THROTTLE_MS)
    return false;
  lastReviewAt = Date.now();
  showReviewToast(title);
  return true;
}

/**
 * Neither reads nor sets lastReviewAt, so it shows even right after a like's notice.
 */
export const showPostRewardReviewToast = (): void => showReviewToast(t('taskCenter.reward.posted'));

export type PostRewardModalKind = 'win' | 'lose' | 'none';

/** The dialog for a published post: a prize, no prize, or none at all. */
export function resolvePostRewardModalKind(
  reward: SocialTaskReward | null | undefined,
): PostRewardModalKind {
  // A missing reward also ends here, which makes the destructuring below possible.
  if (reward?.taskCode !== 'post') return 'none';
  const { status, won, points } = reward;
  // A win credited with 0 points gives 'none', since there is no prize to show.
  if (status === 'credited' && won === true && points > 0) return 'win';
  return status === 'lost' || (status === 'credited' && won === false) ? 'lose' : 'none';
}
