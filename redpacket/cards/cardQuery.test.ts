import { QueryObserver } from '@tanstack/react-query';
import { expect, it, onTestFinished, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { redpacketCardQuery } from './cardQuery';

const answers: Record<string, Response> = {};
const answer = (status: number, body: object | string) =>
  typeof body === 'string' ? new Response(body, { status }) : Response.json(body, { status });

it.each([
  ['has no path for many', 404, {}],
  ['takes the path for an id', 400, { message: 'bad id' }],
  ['stands behind a front', 404, '404 page not found'],
])(
  'where the service %s, only its own refusals say that a red packet is for others',
  async (_name, status, body) => {
    queryClient.clear();
    setAuth({
      user: { id: 'ann', wallets: [] },
      im: { userId: 'ann' },
      accessToken: 't',
    } as unknown as AuthData);
    Object.assign(answers, {
      a: answer(403, {}),
      b: answer(404, {}),
      c: answer(422, {}),
      d: answer(503, {}),
      e: answer(404, '404 page not found'),
      f: answer(200, { data: { redpacketId: 'f', status: 'funded' } }),
    });
    vi.stubGlobal('fetch', async (url: string) => {
      const id = url.split('/').at(-1) ?? '';
      return answers[id] ?? answer(status, body);
    });
    const cards = [...'abcdef'].map((id) => queryClient.fetchQuery(redpacketCardQuery(id)));
    const read = (await Promise.allSettled(cards)).map((one) =>
      one.status === 'fulfilled' ? (one.value?.status ?? null) : 'failed',
    );
    expect(read).toEqual([null, null, null, 'failed', 'failed', 'funded']);
  },
);

it.each([[['pending']], [['pending', 'failed']]])(
  'still knows without a network how the user’s claim stands after %j',
  async (statuses) => {
    queryClient.clear();
    const userId = `bo ${statuses.length}`;
    setAuth({
      user: { id: userId, wallets: [] },
      im: { userId },
      accessToken: 't',
    } as unknown as AuthData);
    const read = () => queryClient.fetchQuery({ ...redpacketCardQuery('g'), retry: false });
    for (const status of statuses) {
      const claims = [{ claimId: 'c', userId, amount: '1', status }];
      vi.stubGlobal('fetch', async () =>
        Response.json({ data: { items: [{ redpacketId: 'g', status: 'funded', claims }] } }),
      );
      await read();
      // The app starts again.
      queryClient.clear();
    }
    vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Failed to fetch')));
    expect((await read())?.claims[0]?.status).toBe(statuses.at(-1));
  },
);

it.each([
  ['its service has failed', 503, {}],
  ['it has expired by the phone’s clock only', 200, { status: 'funded', expiresAt: 1 }],
])('reads a card on screen again after %s', async (_what, status, first) => {
  queryClient.clear();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const redpacketId = `after ${status}`;
  const tell = (code: number, packet: object) =>
    vi.stubGlobal('fetch', async () =>
      answer(code, { data: { items: [{ redpacketId, ...packet }] } }),
    );
  tell(status, first);
  const card = new QueryObserver(queryClient, redpacketCardQuery(redpacketId));
  onTestFinished(card.subscribe(() => undefined));
  await vi.advanceTimersByTimeAsync(1000);
  tell(200, { status: 'refunded' });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(card.getCurrentResult().data?.status).toBe('refunded');
});

it('asks once for a card that stays open for a month', async () => {
  queryClient.clear();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const expiresAt = Date.now() + 30 * 86_400_000;
  const ask = vi.fn(async () =>
    answer(200, { data: { items: [{ redpacketId: 'h', status: 'funded', expiresAt }] } }),
  );
  vi.stubGlobal('fetch', ask);
  const card = new QueryObserver(queryClient, redpacketCardQuery('h'));
  onTestFinished(card.subscribe(() => undefined));
  await vi.advanceTimersByTimeAsync(5000);
  expect(card.getCurrentResult().data?.expiresAt).toBe(expiresAt);
  expect(ask).toHaveBeenCalledOnce();
});
