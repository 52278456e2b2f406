import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { IMChat } from './client/chat.types';
import type { ChatSession } from './engine/createEngine';
import { createCore, createLogin, LOGIN_STATE_CHANGED, USER_LOGIN_SUCCESS } from './createLogin';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const anna = { SDKAppID: 1, userID: 'anna', userSig: 'sig' };

function setup(ready: () => Promise<void>) {
  const steps: string[] = [];
  const { core, notify } = createCore();
  const onNotifyEvent = () => steps.push('told');
  core.registerEvent(LOGIN_STATE_CHANGED, USER_LOGIN_SUCCESS, { onNotifyEvent });
  const login = createLogin(({ userID }) => {
    steps.push(`open ${userID}`);
    const close = async () => void steps.push(`close ${userID}`);
    return { chat: { getMyUserID: () => userID } as IMChat, ready: ready(), close } as ChatSession;
  }, notify);
  return { steps, login };
}

it('tells of the sign-in before it resolves, and signs in once for the same credentials', async () => {
  const { steps, login } = setup(() => Promise.resolve());
  await Promise.all([login.login(anna), login.login(anna)]).then(() => steps.push('resolved'));
  expect(steps).toEqual(['open anna', 'told', 'resolved']);
  await login.login({ ...anna, userID: 'bo' });
  expect(login.getContext().chat?.getMyUserID()).toBe('bo');
  await login.logout();
  expect(steps.slice(3)).toEqual(['close anna', 'open bo', 'told', 'close bo']);
  expect(login.getContext()).toEqual({});
});

it('refused credentials fail the login and leave nothing behind', async () => {
  const { steps, login } = setup(() => Promise.reject(new Error('expired')));
  await expect(login.login(anna)).rejects.toThrow('expired');
  expect(steps).toEqual(['open anna', 'close anna']);
  expect(login.getContext()).toEqual({});
});

it('without a network the app goes on, and hears of the sign-in when it comes', async () => {
  let connect = () => {};
  const { steps, login } = setup(() => new Promise((resolve) => (connect = resolve)));
  const started = login.login(anna).then(() => steps.push('resolved'));
  await vi.advanceTimersByTimeAsync(8000);
  await started;
  expect(login.getContext().userID).toBe('anna');
  connect();
  await vi.advanceTimersByTimeAsync(0);
  expect(steps).toEqual(['open anna', 'resolved', 'told']);
});
