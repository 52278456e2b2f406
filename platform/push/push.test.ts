/*
 * Checks that reading a chat closes its notification alone, and that unregistering closes the
 * rest. The test catches the handlers that the service passes on when it registers, and calls them
 * itself in place of the chat list.
 */
import { expect, it, vi } from 'vitest';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { notifyOfNewMessages } from './messageNotifications';
import { getPushService } from './push';

vi.mock('./messageNotifications');

it('notifications go once their chat is read, and all of them with the account', async () => {
  const open = new Set<string>();
  // Stands in for the browser's class: `open` holds the titles now on screen, added when one is
  // made and removed when it is closed.
  class FakeNotification {
    static permission = 'granted';
    constructor(readonly title: string) {
      open.add(title);
    }
    close = () => open.delete(this.title);
  }
  // The bare mock would return undefined, but the service needs a function to end the watching.
  vi.mocked(notifyOfNewMessages).mockReturnValue(() => {});
  vi.stubGlobal('Notification', FakeNotification);
  const service = getPushService();
  await service?.register(0, '');
  const [following] = vi.mocked(notifyOfNewMessages).mock.lastCall ?? [];
  for (const name of ['Leo', 'Noor', 'Sofia']) {
    const told = { getShowName: () => name, getLastMessage: () => '', getAvatar: () => '' };
    following?.show({ conversationID: `C2C${name}`, ...told } as unknown as ChatConversation);
  }
  following?.takeAway?.('C2CLeo');
  expect([...open]).toEqual(['Noor', 'Sofia']);
  await service?.unregister();
  expect([...open]).toEqual([]);
});
