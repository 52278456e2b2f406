import { infiniteQueryOptions, type InfiniteData } from '@tanstack/react-query';
import {
  fetchSocialComments,
  type SocialComment,
  type SocialCommentPage,
} from '@/foundation/api/social/comments';
import { queryClient } from '@/foundation/query/queryClient';
import { updateCachedPost } from '@/discover/posts/postCache';
import { sendCommentOnce } from '@/discover/posts/sendCommentOnce';
import { showSocialRewardToast } from '@/tasks/rewards/socialReward';

type Pages = InfiniteData<SocialCommentPage, number>;

export const commentsQuery = (postId: string) =>
  infiniteQueryOptions({
    queryKey: ['social', 'comments', postId],
    queryFn: ({ pageParam, signal }) => fetchSocialComments(postId, pageParam, signal),
    initialPageParam: 1,
    getNextPageParam: ({ items, page, limit, total }) =>
      items.length > 0 && page * limit < total ? page + 1 : null,
  });

/** Sends a comment, and adds it at the end of the loaded ones. */
export async function sendComment(
  postId: string,
  words: string,
  parentId?: string,
): Promise<SocialComment> {
  const { commentCount, reward, ...comment } = await sendCommentOnce(postId, words, parentId);
  const { queryKey } = commentsQuery(postId);
  queryClient.setQueryData<Pages>(queryKey, (data) => {
    const last = data?.pages.at(-1);
    if (!data || !last) return data;
    const pages = [...data.pages.slice(0, -1), { ...last, items: [...last.items, comment] }];
    return { ...data, pages };
  });
  updateCachedPost(postId, { commentCount });
  showSocialRewardToast(reward, 'comment');
  return comment;
}
