import { afterEach, expect, it, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { redpacketCardQuery } from './cardQuery';
import { startRedpacketSettlementWatch } from './redpacketSettlementWatch';

afterEach(() => vi.useRealTimers());

const mine = { claimId: 'c', userId: 'ann', amount: '1', status: 'success' };

it.each([
  ['lists it late', (ms: number) => (ms < 20_000 ? [] : [mine]), 'success'],
  ['lists it late, one by one', (ms: number) => (ms < 20_000 ? [] : [mine]), 'success'],
  ['never lists it', () => [], undefined],
  ['refuses every request', () => undefined, undefined],
])('follows a share to its end where the service %s', async (what, claimsAfter, end) => {
  vi.useFakeTimers();
  setAuth({
    user: { id: 'ann', wallets: [] },
    im: { userId: 'ann' },
    accessToken: 't',
  } as unknown as AuthData);
  const began = Date.now();
  vi.stubGlobal('fetch', async (url: string) => {
    const isForMany = url.includes('/states');
    if (isForMany && what.endsWith('one by one')) return Response.json({}, { status: 404 });
    const claims = claimsAfter(Date.now() - began);
    const packet = { redpacketId: what, status: 'completed', claims };
    const data = isForMany ? { items: [packet] } : packet;
    return Response.json({ data }, { status: claims ? 200 : 503 });
  });
  const watch = startRedpacketSettlementWatch(what);
  await vi.advanceTimersByTimeAsync(70_000);
  await watch;
  const card = queryClient.getQueryData(redpacketCardQuery(what).queryKey);
  expect(card?.claims[0]?.status).toBe(end);
});
