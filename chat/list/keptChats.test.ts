import { expect, it, vi } from 'vitest';
import { notifyChatChanged } from '@/foundation/chat/chatClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import type { AuthData } from '@/foundation/session/session.types';
import type { IMChat } from '@/platform/im/client/chat.types';
import { createChatEvents } from '@/platform/im/client/chatEvents';
import { EVENT } from '@/platform/im/constants';
import { TUIChatEngine } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { retainConversationList, retainedBy } from './conversationRetention';
import { keepChats } from './keptChats';

it('the last chat stays deleted, too', () => {
  const signIn = (session: AuthData | null) => {
    currentAuthRef.current = session;
    notifySessionObservers(session, 'changed');
  };
  signIn({ im: { userId: 'maya' } } as AuthData);
  const { emit, ...events } = createChatEvents();
  const context = vi.spyOn(TUIChatEngine, 'getContext');
  context.mockReturnValue({ chat: events as unknown as IMChat });
  notifyChatChanged();
  const end = keepChats();
  retainConversationList('maya', [{ conversationID: 'C2Cleo' } as ChatConversation]);
  emit(EVENT.CONVERSATION_DELETED, { data: ['C2Cleo'] });
  expect(retainedBy('maya').size).toBe(0);
  end?.();
  context.mockRestore();
  notifyChatChanged();
  signIn(null);
});
