import { act, useEffect, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, it, vi } from 'vitest';
import { StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models';
import { ChatProvider, useChatContext, type ChatContextValue } from './ChatContext';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const message = (sequence: number, change: Partial<IMMessage> = {}) =>
  ({ ID: `m${sequence}`, time: sequence, sequence, type: 'TIMTextElem', ...change }) as IMMessage;
const receive = (...messages: IMMessage[]) =>
  act(async () => TUIStore.update(StoreName.CHAT, 'messageList', messages));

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

beforeEach(async () => {
  TUIStore.update(StoreName.CHAT, 'isCompleted', false);
  await receive(message(2));
  await draw(
    <ChatProvider>
      <Whole />
      <Row />
    </ChatProvider>,
  );
});

it('shows the messages of the open chat, and redraws only whom a change concerns', async () => {
  const before = drawnRows;
  await receive(message(2), message(3, { isDeleted: true }), message(4));
  expect(chat.messageList.map(({ ID }) => ID)).toEqual(['m2', 'm4']);
  expect([chat.receivedNewMessage, drawnRows]).toEqual([true, before]);
  await receive(message(1), message(2), message(4));
  expect(chat.receivedNewMessage).toBe(false);
  await act(async () => chat.setHightedMessageID('m4'));
  expect([chat.hightedMessageID, drawnRows]).toEqual(['m4', before + 1]);
});

it('loads one older page at a time, until there is none', async () => {
  const load = vi.spyOn(TUIChatService, 'getMessageList').mockRejectedValue(new Error('offline'));
  await act(async () => void (await Promise.all([chat.loadMoreMessage(), chat.loadMoreMessage()])));
  expect([load.mock.calls.length, chat.refreshing, chat.scrollToBottomDefault]).toEqual([
    1,
    false,
    false,
  ]);
  TUIStore.update(StoreName.CHAT, 'isCompleted', true);
  await chat.loadMoreMessage();
  expect(load).toHaveBeenCalledOnce();
});

it('can be used only inside an open chat', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await expect(draw(<Row />)).rejects.toThrow('useChatContext must be used within a ChatProvider');
});
