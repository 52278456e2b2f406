import { act, useEffect, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { Conversation } from '@/platform/im/models/conversations';
import { ChatProvider, useChatContext, type ChatContextValue } from './ChatContext';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

let chat: ChatContextValue;
let drawnRows = 0;
function Whole() {
  const value = useChatContext();
  useEffect(() => {
    chat = value;
  });
  return null;
}
function Row() {
  useChatContext((value) => value.hightedMessageID);
  useEffect(() => {
    drawnRows += 1;
  });
  return null;
}
const draw = (children: ReactNode) =>
  act(async () => createRoot(document.createElement('div')).render(children));

it('knows the open conversation, and redraws only whom a change concerns', async () => {
  await draw(
    <ChatProvider>
      <Whole />
      <Row />
    </ChatProvider>,
  );
  const before = drawnRows;
  const conversation = { conversationID: 'C2Cleo' } as Conversation;
  await act(async () => TUIStore.update(StoreName.CONV, 'currentConversation', conversation));
  expect([chat.currentConversation?.conversationID, drawnRows]).toEqual(['C2Cleo', before]);
  await act(async () => chat.setHightedMessageID('m4'));
  expect([chat.hightedMessageID, drawnRows]).toEqual(['m4', before + 1]);
});

it('can be used only inside an open chat', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await expect(draw(<Row />)).rejects.toThrow('useChatContext must be used within a ChatProvider');
});
