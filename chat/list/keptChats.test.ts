import { expect, it, vi } from 'vitest';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import type { AuthData } from '@/foundation/session/session.types';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { retainConversationList, retainedBy } from './conversationRetention';
import { keepChats } from './keptChats';

it('a kept chat goes once the service has told all chats without it, also if it was the last one', async () => {
  vi.useFakeTimers();
  const signIn = (session: AuthData | null) => {
    currentAuthRef.current = session;
    notifySessionObservers(session, 'changed');
  };
  signIn({ im: { userId: 'maya' } } as AuthData);
  const end = keepChats();
  const kept = { conversationID: 'C2Cleo', getShowName: () => '', getAvatar: () => '' };
  const chat = Object.assign(kept, { getLastMessage: () => '' }) as unknown as ChatConversation;
  retainConversationList('maya', [chat]);
  const after = async (isRead: boolean) => {
    TUIStore.update(StoreName.CONV, 'isConversationListRead', isRead);
    TUIStore.update(StoreName.CONV, 'conversationList', []);
    await vi.advanceTimersByTimeAsync(2000);
    return retainedBy('maya').size;
  };
  expect([await after(false), await after(true)]).toEqual([1, 0]);
  end?.();
  TUIStore.update(StoreName.CONV, 'isConversationListRead', false);
  signIn(null);
  vi.useRealTimers();
});
