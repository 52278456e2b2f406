import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import {
  fetchSocialFeed,
  fetchSocialPost,
  fetchSocialUserPosts,
  type SocialFeedKind,
} from '@/foundation/api/social/posts';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import type { PageOptions } from '@/foundation/api/social/socialCalls';
import { followStateOf } from '@/foundation/people/follow';
import { queryClient } from '@/foundation/query/queryClient';
import { cursorPagination, type PostPages } from './cursorPagination';
import { firstPageOf, feedPersister } from './feedPersister';

export const POST_LISTS_KEY = ['social', 'posts'];
export const POST_KEY = ['social', 'post'];

/** Some services don't say with each post whether its author is followed, or say it late. */
function withFollowState(post: SocialPost, otherwise: boolean | null = null): SocialPost {
  const { userId, following: told } = post.author;
  const following = followStateOf(userId, told) ?? otherwise;
  return following === told ? post : { ...post, author: { ...post.author, following } };
}

/** A page of a feed, with what the user has changed meanwhile. */
export async function fetchFeed(kind: SocialFeedKind, options: PageOptions) {
  const page = await fetchSocialFeed(kind, options);
  const isFollowed = kind === 'following' || null;
  return { ...page, items: page.items.map((post) => withFollowState(post, isFollowed)) };
}

export const feedQuery = (kind: SocialFeedKind) =>
  infiniteQueryOptions({
    queryKey: [...POST_LISTS_KEY, 'feed', kind],
    queryFn: ({ pageParam, signal }) => fetchFeed(kind, { cursor: pageParam, signal }),
    ...cursorPagination,
    ...(kind === 'global' && { persister: feedPersister }),
  });

export const userPostsQuery = (userId: string) =>
  infiniteQueryOptions({
    queryKey: [...POST_LISTS_KEY, 'of', userId],
    queryFn: ({ pageParam, signal }) => fetchSocialUserPosts(userId, { cursor: pageParam, signal }),
    ...cursorPagination,
  });

/** A post from a list shows at once, offline too, until the whole post is loaded. */
export const postQuery = (postId: string) =>
  queryOptions<SocialPost>({
    queryKey: [...POST_KEY, postId],
    queryFn: async ({ signal }) => withFollowState(await fetchSocialPost(postId, signal)),
    initialData: () => findCachedPost(postId),
    initialDataUpdatedAt: 0,
  });

function findCachedPost(postId: string): SocialPost | undefined {
  for (const [, data] of queryClient.getQueriesData<PostPages>({ queryKey: POST_LISTS_KEY })) {
    for (const { items } of data?.pages ?? []) {
      const known = items.find(({ id }) => id === postId);
      if (known) return known;
    }
  }
  return undefined;
}

/** Reads a list again from its first page; the shown posts stay until then. */
export async function refetchFromFirstPage(queryKey: readonly unknown[]): Promise<void> {
  queryClient.setQueryData<PostPages>(queryKey, (data) => data && firstPageOf(data));
  await queryClient.refetchQueries({ queryKey, exact: true }, { throwOnError: true });
}
