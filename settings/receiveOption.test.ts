import { expect, it, vi } from 'vitest';
import { messageNotificationMode, notificationChoice } from '@/chat/session/notificationMode';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { chooseNotifications } from './receiveOption';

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
