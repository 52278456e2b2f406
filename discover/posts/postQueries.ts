import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import {
  fetchSocialFeed,
  fetchSocialPost,
  fetchSocialUserPosts,
  type SocialFeedKind,
} from '@/foundation/api/social/posts';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import { queryClient } from '@/foundation/query/queryClient';
import { cursorPages, type PostPages } from './cursorPages';
import { firstPageOf, keepsFeed } from './keptFeed';

export const POST_LISTS = ['social', 'posts'];
export const ONE_POST = ['social', 'post'];

export const feedQuery = (kind: SocialFeedKind) =>
  infiniteQueryOptions({
    queryKey: [...POST_LISTS, 'feed', kind],
    queryFn: ({ pageParam, signal }) => fetchSocialFeed(kind, { cursor: pageParam, signal }),
    ...cursorPages,
    ...(kind === 'global' && { persister: keepsFeed }),
  });

export const userPostsQuery = (userId: string) =>
  infiniteQueryOptions({
    queryKey: [...POST_LISTS, 'of', userId],
    queryFn: ({ pageParam, signal }) => fetchSocialUserPosts(userId, { cursor: pageParam, signal }),
    ...cursorPages,
  });

/** A post that a list has shown is there at once, also without a network; the whole comes behind it. */
export const postQuery = (postId: string) =>
  queryOptions<SocialPost>({
    queryKey: [...ONE_POST, postId],
    queryFn: ({ signal }) => fetchSocialPost(postId, signal),
    initialData: () => findKnown(postId),
    initialDataUpdatedAt: 0,
  });

function findKnown(postId: string): SocialPost | undefined {
  for (const [, data] of queryClient.getQueriesData<PostPages>({ queryKey: POST_LISTS })) {
    for (const { items } of data?.pages ?? []) {
      const known = items.find(({ id }) => id === postId);
      if (known) return known;
    }
  }
  return undefined;
}

/** Reads a list from its beginning; what is shown stays until then. */
export async function refreshPages(queryKey: readonly unknown[]): Promise<void> {
  queryClient.setQueryData<PostPages>(queryKey, (data) => data && firstPageOf(data));
  await queryClient.refetchQueries({ queryKey, exact: true }, { throwOnError: true });
}
