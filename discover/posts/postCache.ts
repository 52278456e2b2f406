import type { SocialFeedKind } from '@/foundation/api/social/posts';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import { queryClient, restartReads } from '@/foundation/query/queryClient';
import { socialProfileQuery } from '@/foundation/api/social/people';
import { createAccountStore } from '@/foundation/session/perAccount';
import type { PostPages } from './cursorPagination';
import { feedQuery, POST_LISTS_KEY, POST_KEY, userPostsQuery } from './postQueries';

type PostChange = (post: SocialPost) => SocialPost | undefined;

function updatePostLists(queryKey: readonly unknown[], change: PostChange, isOwn = true): void {
  const changed = (items: SocialPost[]) => items.flatMap((post) => change(post) ?? []);
  queryClient.setQueriesData<PostPages>({ queryKey }, (data) =>
    data
      ? { ...data, pages: data.pages.map((page) => ({ ...page, items: changed(page.items) })) }
      : undefined,
  );
  if (isOwn) restartReads(queryKey);
}

/** Changes a post in all lists and on its page. What the user hasn't done is no reason to read them again. */
export function updateCachedPost(postId: string, change: Partial<SocialPost>, isOwn = true): void {
  const changed = (post: SocialPost) => (post.id === postId ? { ...post, ...change } : post);
  updatePostLists(POST_LISTS_KEY, changed, isOwn);
  const queryKey = [...POST_KEY, postId];
  queryClient.setQueryData<SocialPost>(queryKey, (post) => post && changed(post));
  if (isOwn) restartReads(queryKey);
}

/** Reads the number of posts on a person's page again. */
export function refreshPostCount(userId: string): void {
  const { queryKey } = socialProfileQuery(userId);
  // An invalidation alone waits for the first answer, which may be older than the change.
  restartReads(queryKey);
  void queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false });
}

/** A repost of a post that is gone stays, but no longer shows it. */
function withoutOriginal(post: SocialPost, goneId: string): SocialPost {
  const { repostOf } = post;
  if (!repostOf) return post;
  if (repostOf.id !== goneId) return { ...post, repostOf: withoutOriginal(repostOf, goneId) };
  const gone = { ...repostOf, author: { ...repostOf.author, userId: '' }, body: '', media: [] };
  return { ...post, repostOf: repostOf.repostOf ?? gone };
}

export const removeFromPostLists = (postId: string): void =>
  updatePostLists(POST_LISTS_KEY, (post) =>
    post.id === postId ? undefined : withoutOriginal(post, postId),
  );

export function removeCachedPost(postId: string): void {
  removeFromPostLists(postId);
  queryClient.removeQueries({ queryKey: [...POST_KEY, postId] });
}

/** A repost that is gone no longer counts for the posts that it repeats. */
export function uncountRepost({ repostOf }: SocialPost): void {
  const repeated = [repostOf?.id, repostOf?.repostOf?.id];
  updatePostLists(POST_LISTS_KEY, (post) =>
    repeated.includes(post.id) ? { ...post, repostCount: Math.max(0, post.repostCount - 1) } : post,
  );
}

/**
 * Updates whether an author is followed, beside all of their posts. The posts of unfollowed people leave the feed of
 * followed ones.
 */
export function updateAuthorFollowing(userId: string, following: boolean): void {
  const changed = (post: SocialPost) =>
    post.author.userId === userId ? { ...post, author: { ...post.author, following } } : post;
  if (!following) {
    const others = (post: SocialPost) => (post.author.userId === userId ? undefined : post);
    updatePostLists(feedQuery('following').queryKey, others, false);
  }
  // Begins all reads anew, also that of the feed above.
  updatePostLists(POST_LISTS_KEY, changed);
  queryClient.setQueriesData<SocialPost>({ queryKey: POST_KEY }, (post) => post && changed(post));
}

/** The feed that the tab shows: the posts of everybody, or of followed people. */
export const squareFeed = createAccountStore<SocialFeedKind>('global');

/** Adds a new post at the top of its author's lists; the feed of everybody gets public ones only. */
export function prependNewPost(post: SocialPost): void {
  refreshPostCount(post.author.userId);
  const lists = [feedQuery('following').queryKey, userPostsQuery(post.author.userId).queryKey];
  if (post.visibility === 'public') lists.push(feedQuery('global').queryKey);
  for (const queryKey of lists) {
    queryClient.setQueryData<PostPages>(queryKey, (data) => {
      const [first, ...rest] = data?.pages ?? [];
      const isKnown = data?.pages.some(({ items }) => items.some(({ id }) => id === post.id));
      if (!data || !first || isKnown) return data;
      return { ...data, pages: [{ ...first, items: [post, ...first.items] }, ...rest] };
    });
    restartReads(queryKey);
  }
}
