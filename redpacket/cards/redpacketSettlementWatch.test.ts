import { afterEach, expect, it, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { redpacketCardQuery } from './cardQuery';
import { startRedpacketSettlementWatch } from './redpacketSettlementWatch';

afterEach(() => vi.useRealTimers());

it.each([
  ['lists it late', 20_000, 'success'],
  ['never lists it', Infinity, undefined],
])('follows a share to its end where the service %s', async (_what, afterMs, end) => {
  vi.useFakeTimers();
  setAuth({
    user: { id: 'ann', wallets: [] },
    im: { userId: 'ann' },
    accessToken: 't',
  } as unknown as AuthData);
  const redpacketId = `late ${afterMs}`;
  const began = Date.now();
  vi.stubGlobal('fetch', async () => {
    const claim = { claimId: 'c', userId: 'ann', amount: '1', status: 'success' };
    const claims = Date.now() - began < afterMs ? [] : [claim];
    return Response.json({ data: { items: [{ redpacketId, status: 'completed', claims }] } });
  });
  const watch = startRedpacketSettlementWatch(redpacketId);
  await vi.advanceTimersByTimeAsync(70_000);
  await watch;
  const card = queryClient.getQueryData(redpacketCardQuery(redpacketId).queryKey);
  expect(card?.claims[0]?.status).toBe(end);
});
