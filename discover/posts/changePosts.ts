import type { SocialPost } from '@/foundation/api/social/posts.types';
import { queryClient } from '@/foundation/query/queryClient';
import { socialProfileQuery } from '@/foundation/api/social/people';
import type { PostPages } from './cursorPages';
import { feedQuery, POST_LISTS, ONE_POST, userPostsQuery } from './postQueries';

type InList = (post: SocialPost) => SocialPost | undefined;

function changeLists(queryKey: readonly unknown[], change: InList): void {
  const changed = (items: SocialPost[]) => items.flatMap((post) => change(post) ?? []);
  queryClient.setQueriesData<PostPages>({ queryKey }, (data) =>
    data
      ? { ...data, pages: data.pages.map((page) => ({ ...page, items: changed(page.items) })) }
      : undefined,
  );
}

/** Wherever the post shows. */
export function changePost(postId: string, change: Partial<SocialPost>): void {
  const changed = (post: SocialPost) => (post.id === postId ? { ...post, ...change } : post);
  changeLists(POST_LISTS, changed);
  queryClient.setQueryData<SocialPost>([...ONE_POST, postId], (post) => post && changed(post));
}

/** Somebody's page tells how many there are. */
export const countPostsAgain = (userId: string): void =>
  void queryClient.invalidateQueries({ queryKey: socialProfileQuery(userId).queryKey });

export const dropFromLists = (postId: string): void =>
  changeLists(POST_LISTS, (post) => (post.id === postId ? undefined : post));

export function forgetPost(postId: string): void {
  dropFromLists(postId);
  queryClient.removeQueries({ queryKey: [...ONE_POST, postId] });
}

/** Beside every post of that person. Who is not followed any more leaves the feed of those who are. */
export function markFollowed(userId: string, following: boolean): void {
  const changed = (post: SocialPost) =>
    post.author.userId === userId ? { ...post, author: { ...post.author, following } } : post;
  if (!following) {
    changeLists(feedQuery('following').queryKey, (post) =>
      post.author.userId === userId ? undefined : post,
    );
  }
  changeLists(POST_LISTS, changed);
  queryClient.setQueriesData<SocialPost>({ queryKey: ONE_POST }, (post) => post && changed(post));
}

/** A new post stands first where its author looks for it; the square shows what is for everybody. */
export function addNewPost(post: SocialPost): void {
  countPostsAgain(post.author.userId);
  const lists = [feedQuery('following').queryKey, userPostsQuery(post.author.userId).queryKey];
  if (post.visibility === 'public') lists.push(feedQuery('global').queryKey);
  for (const queryKey of lists) {
    queryClient.setQueryData<PostPages>(queryKey, (data) => {
      const [first, ...rest] = data?.pages ?? [];
      const isKnown = data?.pages.some(({ items }) => items.some(({ id }) => id === post.id));
      if (!data || !first || isKnown) return data;
      return { ...data, pages: [{ ...first, items: [post, ...first.items] }, ...rest] };
    });
  }
}
