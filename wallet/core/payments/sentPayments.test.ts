import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { keyValue } from '@/platform/storage/keyValue';
import { LATE_PAYMENT_MS } from '@/wallet/core/handoff/handoff';
import { noteAllSeen, noteDoubted, noteSent, unseenPayments } from './sentPayments';

const signIn = (userId: string) =>
  setAuth({
    user: { id: userId, wallets: [] },
    im: { sdkAppId: 1, userId, userSig: 's' },
    accessToken: userId,
  } as unknown as AuthData);

/** It has gone out after it was called unsure. */
function send(state: string) {
  noteDoubted([state]);
  noteSent({ state, from: '0xAA', amount: '1 HBR' });
}

beforeEach(() => {
  localStorage.clear();
  setAuth(null);
  signIn('maya');
});

it('a look at the payments of one wallet tells nothing of those of another', async () => {
  send('a');
  noteAllSeen('0xbb');
  expect(await unseenPayments()).toHaveLength(1);
  noteAllSeen('0xaa');
  expect(await unseenPayments()).toEqual([]);
});

it('who comes back finds their own payments, and nobody else’s, until they matter no more', async () => {
  send('a');
  signIn('leo');
  expect(await unseenPayments()).toEqual([]);
  signIn('maya');
  expect(await unseenPayments()).toMatchObject([{ state: 'a', amount: '1 HBR' }]);
  vi.useFakeTimers({ now: Date.now() + LATE_PAYMENT_MS + 1, toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  expect(await unseenPayments()).toEqual([]);
});

it.each(['getItem', 'setItem'] as const)('a device where %s fails loses nothing', async (does) => {
  const states = async () => (await unseenPayments()).map(({ state }) => state);
  send('a');
  expect(await states()).toEqual(['a']);
  const failing = vi.spyOn(keyValue, does).mockRejectedValue(new Error('broken'));
  onTestFinished(() => failing.mockRestore());
  send('b');
  expect(await states()).toEqual(['a', 'b']);
  failing.mockRestore();
  send('c');
  signIn('leo');
  signIn('maya');
  expect(await states()).toEqual(['a', 'b', 'c']);
});
