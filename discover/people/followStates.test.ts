import { expect, it, vi } from 'vitest';
import { notificationsQuery } from '@/discover/notices/notificationsQuery';
import { feedQuery } from '@/discover/posts/postQueries';
import { socialProfileQuery } from '@/foundation/api/social/people';
import { followOrUnfollow, setSocialFollowState } from '@/foundation/people/follow';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { isMe } from '@/foundation/session/perAccount';
import type { AuthData } from '@/foundation/session/session.types';
import { syncFollowStates, USER_LIST_KEYS } from './followStates';

const kay = { userId: 'kay', name: 'Kay', profileImage: null, following: false };
const pagesOf = (item: object) => ({ pages: [{ items: [item], nextCursor: null }] });

it('shows a follow wherever the person stands, and takes them from the suggestions', () => {
  const known: [readonly unknown[], unknown][] = [
    [[...USER_LIST_KEYS.lists, 'followers', 'me'], pagesOf(kay)],
    [[...USER_LIST_KEYS.found, 'Kay'], kay],
    [notificationsQuery('all').queryKey, pagesOf({ id: '1', actor: kay, following: false })],
    [feedQuery('global').queryKey, pagesOf({ id: '1', author: kay })],
    [socialProfileQuery('kay').queryKey, { following: false, followerCount: 7, postCount: 3 }],
  ];
  for (const [key, data] of known) queryClient.setQueryData(key, data);
  const suggested = [...USER_LIST_KEYS.suggested, 'me'];
  queryClient.setQueryData(suggested, [kay, { ...kay, userId: 'lee' }]);

  const end = syncFollowStates();
  setSocialFollowState('kay', { following: true, followerCount: null });
  end();
  const followed = { ...kay, following: true };
  expect(known.map(([key]) => queryClient.getQueryData(key))).toEqual([
    pagesOf(followed),
    followed,
    pagesOf({ id: '1', actor: kay, following: true }),
    pagesOf({ id: '1', author: followed }),
    { following: true, followerCount: 7, postCount: 3 },
  ]);
  expect(queryClient.getQueryData(suggested)).toEqual([{ ...kay, userId: 'lee' }]);
});

it('knows whom the user follows, and who the user is, where a service says less, or says it late', async () => {
  const me = { accessToken: 'token', user: { id: 1001 }, im: { userId: 'me' } };
  currentAuthRef.current = me as AuthData;
  expect(['me', '1001', 'kay', ''].map(isMe)).toEqual([true, true, false, false]);
  const author = { userId: 'kay', name: 'Kay', following: undefined as boolean | undefined };
  const data = { items: [{ id: '1', author }] };
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ code: 0, data })));
  const isKayFollowed = async (kind: 'following' | 'global') => {
    const { pages } = await queryClient.fetchInfiniteQuery({ ...feedQuery(kind), staleTime: 0 });
    return pages[0]?.items[0]?.author.following;
  };
  expect([await isKayFollowed('following'), await isKayFollowed('global')]).toEqual([true, null]);
  setSocialFollowState('kay', { following: true, followerCount: null });
  expect(await isKayFollowed('global')).toBe(true);
  author.following = false;
  expect(await isKayFollowed('global')).toBe(true);
  // Ended on another device.
  vi.setSystemTime(Date.now() + 3_600_000);
  expect(await isKayFollowed('global')).toBe(false);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('follows somebody, also if only the answer is lost', async () => {
  currentAuthRef.current = { accessToken: 'token', im: { userId: 'me' } } as AuthData;
  const profile = { following: true, followerCount: 8 };
  vi.stubGlobal('fetch', async (_url: string, { method }: RequestInit) => {
    if (method === 'POST') throw new TypeError('Failed to fetch');
    return Response.json({ code: 0, data: profile });
  });
  expect(await followOrUnfollow('kay', false)).toMatchObject(profile);
  vi.unstubAllGlobals();
});
