import { expect, it } from 'vitest';
import { setAuth } from '@/foundation/session/sessionStore';
import { findNewRows } from './findNewRows';

const signIn = (userId: string) =>
  setAuth({ user: { id: userId, wallets: [] }, im: { userId }, accessToken: userId } as never);

it('lets nobody go on with a change who has signed in while the rows were read', async () => {
  signIn('ann');
  const reading = findNewRows(async () => {
    signIn('bo');
    throw new Error('too late');
  });
  await expect(reading).rejects.toMatchObject({ reason: 'signedOut' });
});
