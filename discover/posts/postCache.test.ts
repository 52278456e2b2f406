import { InfiniteQueryObserver, QueryObserver } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import { socialProfileQuery } from '@/foundation/api/social/people';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { flattenPages } from './cursorPagination';
import { refreshPostCount, removeCachedPost, updateCachedPost } from './postCache';
import { feedQuery } from './postQueries';

it.each([
  ['refetch', ['1 liked', '3 of nobody']],
  ['fetchNextPage', ['1 liked', '3 of nobody', '4']],
] as const)(
  'what the user does while posts are on their way stays done: %s',
  async (read, shown) => {
    currentAuthRef.current = { accessToken: 'token', im: { userId: 'me' } } as AuthData;
    const author = { userId: 'kay', name: 'Kay' };
    const original = { id: '2', author, body: 'Boats' };
    let posts: object[] = [{ id: '1', author }, original, { id: '3', author, repostOf: original }];
    const late: (() => void)[] = [];
    let isSlow = false;
    // Each answer tells what was so when it was asked for.
    vi.stubGlobal('fetch', async (url: string) => {
      const isNext = url.includes('cursor=1');
      const data = isNext ? { items: [{ id: '4', author }] } : { items: posts, nextCursor: '1' };
      const answer = Response.json({ code: 0, data });
      if (isSlow) await new Promise<void>((arrive) => late.push(arrive));
      return answer;
    });
    const feed = new InfiniteQueryObserver(queryClient, feedQuery('following'));
    const close = feed.subscribe(() => undefined);
    await feed.refetch({ throwOnError: true });

    isSlow = true;
    const reading = feed[read]();
    await vi.waitFor(() => expect(late).toHaveLength(1));
    const gone = { ...original, author: { userId: '' }, body: '' };
    posts = [
      { id: '1', author, likedByMe: true },
      { id: '3', author, repostOf: gone },
    ];
    updateCachedPost('3', { viewCount: 9 }, false);
    expect(late).toHaveLength(1);
    updateCachedPost('1', { likedByMe: true });
    removeCachedPost('2');
    isSlow = false;
    late.forEach((arrive) => arrive());
    await reading;
    const words = flattenPages(feed.getCurrentResult().data).map(({ id, likedByMe, repostOf }) =>
      [id, likedByMe && 'liked', repostOf && `of ${repostOf.author.userId || 'nobody'}`]
        .filter(Boolean)
        .join(' '),
    );
    expect(words).toEqual(shown);
    close();
    queryClient.clear();
    vi.unstubAllGlobals();
  },
);

it('counts a new post on a page that was just being opened', async () => {
  currentAuthRef.current = { accessToken: 'token', im: { userId: 'me' } } as AuthData;
  const late: ((postCount: number) => void)[] = [];
  const answer = (postCount: number) =>
    Response.json({ code: 0, data: { userId: 'me', postCount } });
  vi.stubGlobal('fetch', () => new Promise((arrive) => late.push((n) => arrive(answer(n)))));
  const page = new QueryObserver(queryClient, socialProfileQuery('me'));
  const close = page.subscribe(() => undefined);
  await vi.waitFor(() => expect(late).toHaveLength(1));
  refreshPostCount('me');
  late[0]?.(1);
  await vi.waitFor(() => expect(late).toHaveLength(2));
  late[1]?.(2);
  await vi.waitFor(() => expect(page.getCurrentResult().data?.postCount).toBe(2));
  close();
  queryClient.clear();
  vi.unstubAllGlobals();
});
