import type { SocialFeedKind } from '@/foundation/api/social/posts';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import { queryClient } from '@/foundation/query/queryClient';
import { socialProfileQuery } from '@/foundation/api/social/people';
import { createAccountStore } from '@/foundation/session/perAccount';
import type { PostPages } from './cursorPagination';
import { feedQuery, POST_LISTS_KEY, POST_KEY, userPostsQuery } from './postQueries';

type PostChange = (post: SocialPost) => SocialPost | undefined;

function updatePostLists(queryKey: readonly unknown[], change: PostChange): void {
  const changed = (items: SocialPost[]) => items.flatMap((post) => change(post) ?? []);
  queryClient.setQueriesData<PostPages>({ queryKey }, (data) =>
    data
      ? { ...data, pages: data.pages.map((page) => ({ ...page, items: changed(page.items) })) }
      : undefined,
  );
}

/** Wherever the post shows. */
export function updateCachedPost(postId: string, change: Partial<SocialPost>): void {
  const changed = (post: SocialPost) => (post.id === postId ? { ...post, ...change } : post);
  updatePostLists(POST_LISTS_KEY, changed);
  queryClient.setQueryData<SocialPost>([...POST_KEY, postId], (post) => post && changed(post));
}

/** Somebody's page tells how many there are. */
export const refreshPostCount = (userId: string): void =>
  void queryClient.invalidateQueries({ queryKey: socialProfileQuery(userId).queryKey });

export const removeFromPostLists = (postId: string): void =>
  updatePostLists(POST_LISTS_KEY, (post) => (post.id === postId ? undefined : post));

export function removeCachedPost(postId: string): void {
  removeFromPostLists(postId);
  queryClient.removeQueries({ queryKey: [...POST_KEY, postId] });
}

/** Beside every post of that person. Who is not followed any more leaves the feed of those who are. */
export function updateAuthorFollowing(userId: string, following: boolean): void {
  const changed = (post: SocialPost) =>
    post.author.userId === userId ? { ...post, author: { ...post.author, following } } : post;
  if (!following) {
    updatePostLists(feedQuery('following').queryKey, (post) =>
      post.author.userId === userId ? undefined : post,
    );
  }
  updatePostLists(POST_LISTS_KEY, changed);
  queryClient.setQueriesData<SocialPost>({ queryKey: POST_KEY }, (post) => post && changed(post));
}

/** The posts that the square shows: of everybody, or of those whom one follows. */
export const squareFeed = createAccountStore<SocialFeedKind>('global');

/**
 * A new post stands first where its author looks for it, and the square turns to the posts that
 * keep it: those of everybody lose what isn't for everybody when they are read again.
 */
export function prependNewPost(post: SocialPost): void {
  refreshPostCount(post.author.userId);
  const lists = [feedQuery('following').queryKey, userPostsQuery(post.author.userId).queryKey];
  if (post.visibility !== 'private') lists.push(feedQuery('global').queryKey);
  if (post.visibility !== 'public') squareFeed.set('following');
  for (const queryKey of lists) {
    queryClient.setQueryData<PostPages>(queryKey, (data) => {
      const [first, ...rest] = data?.pages ?? [];
      const isKnown = data?.pages.some(({ items }) => items.some(({ id }) => id === post.id));
      if (!data || !first || isKnown) return data;
      return { ...data, pages: [{ ...first, items: [post, ...first.items] }, ...rest] };
    });
  }
}
