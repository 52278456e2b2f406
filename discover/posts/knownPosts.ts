import {
  infiniteQueryOptions,
  queryOptions,
  type InfiniteData,
  type QueryPersister,
} from '@tanstack/react-query';
import * as z from 'zod/mini';
import { socialProfileQuery } from '@/foundation/api/social/people';
import {
  fetchSocialFeed,
  fetchSocialPost,
  fetchSocialUserPosts,
  socialPostPage,
  type SocialFeedKind,
} from '@/foundation/api/social/posts';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import type { SocialCursorPage } from '@/foundation/api/social/socialCalls';
import { fromLastKnown, keptAnswer, type KeptAnswer } from '@/foundation/query/lastKnown';
import { queryClient } from '@/foundation/query/queryClient';
import { myId } from '@/foundation/session/perAccount';
import { accountRecord, recordBy, type StoredRecord } from '@/foundation/storage/storedRecord';

type Cursor = string | null;
export type PostPages = InfiniteData<SocialCursorPage<SocialPost>, Cursor>;

/** Each page is asked for by what the one before it said; null is the first. */
export const cursorPages = {
  initialPageParam: null as Cursor,
  getNextPageParam: ({ nextCursor }: SocialCursorPage<unknown>): Cursor => nextCursor,
};

/** All that was loaded, each once: what has moved meanwhile stands on two pages. */
export function itemsOf<T extends { id: string }>(
  data: { pages: readonly { items: readonly T[] }[] } | undefined,
): T[] {
  const items = new Map<string, T>();
  for (const page of data?.pages ?? []) for (const item of page.items) items.set(item.id, item);
  return [...items.values()];
}

const LISTS = ['social', 'posts'];
const ONE = ['social', 'post'];

// ---- what the square showed last ----

const keptFeed = keptAnswer(
  z.object({ pages: z.array(socialPostPage), pageParams: z.array(z.nullable(z.string())) }),
);
const feedRecord = accountRecord<KeptAnswer<PostPages>>('vorna_discover_feed', recordBy(keptFeed));

/** One page fills the screen at the next start; the others come when somebody scrolls to them. */
const firstPageOf = ({ pages, pageParams }: PostPages): PostPages => ({
  pages: pages.slice(0, 1),
  pageParams: pageParams.slice(0, 1),
});
function lastFeed(): StoredRecord<KeptAnswer<PostPages>> | undefined {
  const userId = myId();
  const record = userId ? feedRecord(userId) : undefined;
  return (
    record && {
      ...record,
      write: ({ of, data }) => record.write({ of, data: firstPageOf(data) }),
    }
  );
}

// It is given all pages together, though its type speaks of one.
const keepsFeed = fromLastKnown(lastFeed) as unknown as QueryPersister<
  SocialCursorPage<SocialPost>,
  string[],
  Cursor
>;

export const feedQuery = (kind: SocialFeedKind) =>
  infiniteQueryOptions({
    queryKey: [...LISTS, 'feed', kind],
    queryFn: ({ pageParam, signal }) => fetchSocialFeed(kind, { cursor: pageParam, signal }),
    ...cursorPages,
    ...(kind === 'global' && { persister: keepsFeed }),
  });

export const userPostsQuery = (userId: string) =>
  infiniteQueryOptions({
    queryKey: [...LISTS, 'of', userId],
    queryFn: ({ pageParam, signal }) => fetchSocialUserPosts(userId, { cursor: pageParam, signal }),
    ...cursorPages,
  });

/** A post that a list has shown is there at once, also without a network; the whole comes behind it. */
export const postQuery = (postId: string) =>
  queryOptions<SocialPost>({
    queryKey: [...ONE, postId],
    queryFn: ({ signal }) => fetchSocialPost(postId, signal),
    initialData: () => findKnown(postId),
    initialDataUpdatedAt: 0,
  });

function findKnown(postId: string): SocialPost | undefined {
  for (const [, data] of queryClient.getQueriesData<PostPages>({ queryKey: LISTS })) {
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

// ---- what changes them ----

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
  changeLists(LISTS, changed);
  queryClient.setQueryData<SocialPost>([...ONE, postId], (post) => post && changed(post));
}

/** Somebody's page tells how many there are. */
export const countPostsAgain = (userId: string): void =>
  void queryClient.invalidateQueries({ queryKey: socialProfileQuery(userId).queryKey });

export const dropFromLists = (postId: string): void =>
  changeLists(LISTS, (post) => (post.id === postId ? undefined : post));

export function forgetPost(postId: string): void {
  dropFromLists(postId);
  queryClient.removeQueries({ queryKey: [...ONE, postId] });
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
  changeLists(LISTS, changed);
  queryClient.setQueriesData<SocialPost>({ queryKey: ONE }, (post) => post && changed(post));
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
