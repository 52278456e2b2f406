import { expect, it, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { claimRedpacketShare } from './claimRedpacketShare';

vi.mock('@/foundation/ui/toasts/toasts');

const signIn = (userId: string) =>
  setAuth({
    user: { id: userId, wallets: [] },
    im: { userId },
    accessToken: 't',
  } as unknown as AuthData);

const refused = Response.json({ code: 409, message: 'You have claimed it' }, { status: 409 });
const tooLate = Response.json({ message: 'All shares are already claimed' }, { status: 410 });
const failed = Response.json({ data: { redpacketId: 'r', status: 'failed' } });
const mine = { redpacketId: 'r', role: 'received', amount: '0.3', symbol: 'MDW' };
const share = { amount: '0.3', symbol: 'MDW', isPaid: true };

it.each([
  ['refused as made before', refused, [mine], share],
  ['refused, and listed nowhere', refused, [], 'claimed'],
  ['refused as others were quicker', tooLate, [], 'failed'],
  ['said to have failed', failed, [mine], share],
  ['failed', failed, [], 'failed'],
])('a claim that is %s', async (_what, answer, items, outcome) => {
  queryClient.clear();
  signIn('ann');
  vi.stubGlobal('fetch', async (url: string) =>
    url.endsWith('/claim') ? answer.clone() : Response.json({ data: { items } }),
  );
  expect(await claimRedpacketShare('r', '0x1')).toEqual(outcome);
});

it.each([
  ['ann', 1],
  ['ben', 0],
])('a claim that fails while %s signs in is told %i times', async (next, times) => {
  queryClient.clear();
  vi.mocked(showToast).mockClear();
  signIn('ann');
  vi.stubGlobal('fetch', async (url: string) => {
    if (url.endsWith('/claim')) return failed.clone();
    signIn(next);
    return Response.json({ data: { items: [] } });
  });
  await claimRedpacketShare('r', '0x1');
  expect(showToast).toHaveBeenCalledTimes(times);
});
