/*
 * Checks that a check-in whose follow-up call is overtaken by a change of account rejects with
 * `signedOut` and shows no toast.
 */
import { expect, it, vi } from 'vitest';
import { setAuth } from '@/foundation/session/sessionStore';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { checkIn } from './checkIn';

vi.mock('@/foundation/ui/toasts/toasts');

const signIn = (userId: string) =>
  setAuth({ user: { id: userId, wallets: [] }, im: { userId }, accessToken: userId } as never);

it('tells the next user nothing of a check-in that was made before they signed in', async () => {
  signIn('ann');
  vi.stubGlobal('fetch', async (url: string) => {
    // The account changes after the check-in was answered but before the multiplier is turned off,
    // which `multiplierApplied: true` makes `checkIn` do.
    if (url.endsWith('/multiplier')) signIn('bo');
    return Response.json({ code: 0, data: { multiplierApplied: true } });
  });
  await expect(checkIn()).rejects.toMatchObject({ reason: 'signedOut' });
  expect(showToast).not.toHaveBeenCalled();
});
