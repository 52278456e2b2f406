import { infiniteQueryOptions, type InfiniteData } from '@tanstack/react-query';
import {
  createSocialComment,
  fetchSocialComments,
  type SocialCommentPage,
} from '@/foundation/api/social/comments';
import { createIdempotentCall } from '@/foundation/api/idempotentCall';
import { queryClient, restartReads } from '@/foundation/query/queryClient';
import { updateCachedPost } from '@/discover/posts/postCache';

type Pages = InfiniteData<SocialCommentPage, number>;

export const commentsQuery = (postId: string) =>
  infiniteQueryOptions({
    queryKey: ['social', 'comments', postId],
    queryFn: ({ pageParam, signal }) => fetchSocialComments(postId, pageParam, signal),
    initialPageParam: 1,
    getNextPageParam: ({ items, page, limit, total }) =>
      items.length > 0 && page * limit < total ? page + 1 : null,
  });

const sendOnce = createIdempotentCall();

/**
 * Sends a comment, and adds it at the end of the loaded ones. Sent again because its answer was lost, it is known by its
 * idempotency key.
 */
export async function sendComment(postId: string, words: string, parentId?: string) {
  const { queryKey } = commentsQuery(postId);
  const { commentCount, reward, ...comment } = await sendOnce(
    `${postId} ${parentId ?? ''} ${words}`,
    (key) => createSocialComment(postId, words, parentId, key),
  ).catch((error: unknown) => {
    // The list shows whether the comment was saved all the same.
    void queryClient.invalidateQueries({ queryKey });
    throw error;
  });
  queryClient.setQueryData<Pages>(queryKey, (data) => {
    const last = data?.pages.at(-1);
    if (!data || !last) return data;
    const others = last.items.filter(({ id }) => id !== comment.id);
    const pages = [...data.pages.slice(0, -1), { ...last, items: [...others, comment] }];
    return { ...data, pages };
  });
  restartReads(queryKey);
  updateCachedPost(postId, { commentCount });
  return { id: comment.id, reward };
}
