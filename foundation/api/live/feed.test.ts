import { expect, it, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { liveFeedQuery, liveOverQuery } from './feed';

it('a shared live is over when a list read after it was shared lacks it, and stays so', async () => {
  const user = { id: 'ann', wallets: [] };
  setAuth({ user, im: { userId: 'ann' }, accessToken: 't' } as unknown as AuthData);
  let running = ['tea'];
  const fetch = vi.fn(async () =>
    Response.json({
      data: { items: running.map((sessionId) => ({ sessionId, startedAt: '2027-01-02' })) },
    }),
  );
  vi.stubGlobal('fetch', fetch);
  const areOver = (...lives: string[]) =>
    Promise.all(lives.map((live) => queryClient.fetchQuery(liveOverQuery(live))));

  // The feed was loaded before the second live began.
  const [first] = await queryClient.fetchQuery(liveFeedQuery);
  expect(first?.createdAt).toBe(Date.UTC(2027, 0, 2));
  running = ['tea', 'harbour'];
  expect(await areOver('tea', 'harbour', 'gone')).toEqual([false, false, true]);
  expect(fetch).toHaveBeenCalledTimes(2);

  running = Array.from({ length: 30 }, (_, at) => `live ${at}`);
  expect(await areOver('gone', 'beyond the list')).toEqual([true, false]);
  vi.unstubAllGlobals();
});
