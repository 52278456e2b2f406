/*
 * Drives `createLogin` with a fake session that records when it is opened and closed, so the tests
 * can compare the order of steps. The clock is faked, so that the wait for a missing network takes
 * no real time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { IMChat } from './client/chat.types';
import type { ChatSession } from './engine/createEngine';
import { createLogin } from './createLogin';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const anna = { SDKAppID: 1, userID: 'anna', userSig: 'sig' };

/**
 * `ready` is a function so that its promise is made only when a session opens; a rejected one made
 * earlier would have nobody to handle it.
 */
function setup(ready: () => Promise<void>) {
  const steps: string[] = [];
  const login = createLogin(({ userID }) => {
    steps.push(`open ${userID}`);
    const close = async () => void steps.push(`close ${userID}`);
    return { chat: { getMyUserID: () => userID } as IMChat, ready: ready(), close } as ChatSession;
  });
  return { steps, login };
}

it('signs in once for the same credentials, and out before others sign in', async () => {
  const { steps, login } = setup(() => Promise.resolve());
  await Promise.all([login.login(anna), login.login(anna)]).then(() => steps.push('resolved'));
  expect(steps).toEqual(['open anna', 'resolved']);
  await login.login({ ...anna, userID: 'bo' });
  expect(login.getContext().chat?.getMyUserID()).toBe('bo');
  await login.logout();
  // The first two steps were checked above; anna's session must close before bo's opens.
  expect(steps.slice(2)).toEqual(['close anna', 'open bo', 'close bo']);
  expect(login.getContext()).toEqual({});
});

it('refused credentials fail the login and leave nothing behind', async () => {
  const { steps, login } = setup(() => Promise.reject(new Error('expired')));
  await expect(login.login(anna)).rejects.toThrow('expired');
  expect(steps).toEqual(['open anna', 'close anna']);
  expect(login.getContext()).toEqual({});
});

it('without a network the app goes on', async () => {
  // This promise never settles, so only the passing of time can end the login.
  const { steps, login } = setup(() => new Promise(() => undefined));
  // Not awaited before the clock moves on, or the test would hang.
  const started = login.login(anna).then(() => steps.push('resolved'));
  await vi.advanceTimersByTimeAsync(8000);
  await started;
  expect(login.getContext().userID).toBe('anna');
  expect(steps).toEqual(['open anna', 'resolved']);
});
