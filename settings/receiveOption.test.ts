import { expect, it, vi } from 'vitest';
import { messageNotificationMode, notificationChoice } from '@/chat/session/notificationMode';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { ChatError } from '@/platform/im/client/chatError';
import { enterAs } from '@/tests/enterAs';
import { chooseNotifications } from './receiveOption';

vi.mock('@/foundation/ui/toasts/toasts');
const setAllReceiveMessageOpt = vi.hoisted(() => vi.fn(() => new Promise((r) => setTimeout(r, 5))));
vi.mock('@/foundation/chat/chatClient', () => ({
  withIMChange: (change: (chat: unknown) => unknown) => change({ setAllReceiveMessageOpt }),
}));

it('keeps both of two choices that are made before the service has answered', async () => {
  currentAuthRef.current = { im: { userId: 'maya' } } as AuthData;
  await Promise.all([
    chooseNotifications({ mode: 'not_receive' }),
    chooseNotifications({ isOn: false }),
  ]);
  expect(notificationChoice.get()).toEqual({ mode: 'not_receive', isOn: false });
  expect(messageNotificationMode.get()).toBe('not_receive');
});

it('keeps a choice on this device where the service lets nobody make it, and none that failed', async () => {
  enterAs('leo');
  const told = vi.fn();
  registerThemedAlertEmitter(told);
  setAllReceiveMessageOpt.mockRejectedValueOnce(new ChatError(72011, 'Not switched on'));
  await chooseNotifications({ mode: 'not_receive' });
  setAllReceiveMessageOpt.mockRejectedValueOnce(new ChatError(500, 'Out of order'));
  await chooseNotifications({ mode: 'receive_not_notify' });
  expect(notificationChoice.get()).toEqual({ mode: 'not_receive', isOn: true, isOnlyHere: true });
  expect(told.mock.calls.map(([{ message }]) => message)).toEqual([
    expect.stringContaining('saved on this device'),
    expect.stringContaining('try again'),
  ]);
});

it('says that a changed choice is saved, and asks nothing for the same one', async () => {
  enterAs('noor');
  vi.clearAllMocks();
  for (const isOn of [false, false]) await chooseNotifications({ isOn });
  expect(setAllReceiveMessageOpt).toHaveBeenCalledOnce();
  const saved = expect.objectContaining({ type: 'success', text1: 'Saved' });
  expect(vi.mocked(showToast).mock.calls).toEqual([[saved]]);
});
