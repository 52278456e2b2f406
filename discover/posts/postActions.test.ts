import { expect, it, vi } from 'vitest';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { changePostVisibility, deletePost } from './postActions';
import { feedQuery } from './postQueries';

it('hides a post and deletes its repost, also if the answers are lost', async () => {
  currentAuthRef.current = { accessToken: 'token', im: { userId: 'maya' } } as AuthData;
  registerThemedAlertEmitter(({ buttons }) => void buttons?.at(-1)?.onPress?.());
  const author = { userId: 'maya' };
  const first = { id: '1', author, visibility: 'public', repostCount: 2 } as SocialPost;
  const repost = { id: '2', author, repostOf: first } as SocialPost;
  const { queryKey } = feedQuery('following');
  const pages = [{ items: [repost, first], nextCursor: null }];
  queryClient.setQueryData(queryKey, { pages, pageParams: [null] });
  const later = [
    Response.json({ code: 0, data: { visibility: 'private' } }),
    Response.json({ code: 404 }, { status: 404 }),
  ];
  let isLost = false;
  vi.stubGlobal('fetch', async () => {
    isLost = !isLost;
    const answer = isLost ? undefined : later.shift();
    if (!answer) throw new TypeError('Failed to fetch');
    return answer;
  });

  await changePostVisibility(first, 'private');
  expect(await deletePost(repost)).toBe(true);
  const hidden = { ...first, visibility: 'private', repostCount: 1 };
  expect(queryClient.getQueryData(queryKey)?.pages[0]?.items).toEqual([hidden]);
  vi.unstubAllGlobals();
});
