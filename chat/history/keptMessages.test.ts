import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import { EVENT } from '@/platform/im/constants';
import { TUIChatEngine, TUIChatService } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';
import { keepMessages, showKeptMessages } from './keptMessages';

const signIn = (userId: string) => {
  currentAuthRef.current = userId ? ({ im: { userId } } as AuthData) : null;
  notifySessionObservers(currentAuthRef.current, 'changed');
};
const RECORD = 'vorna_chat_pages_v1:maya';
const message = (chat: string, sequence: number, text = String(sequence)) =>
  ({
    ID: `${chat} ${sequence}`,
    conversationID: chat,
    type: 'TIMTextElem',
    payload: { text },
    from: 'leo',
    flow: 'in',
    status: 'success',
    time: sequence,
    sequence,
  }) as IMMessage;

/** The messages that the service has delivered, by chat. */
let told: Record<string, IMMessage[]> = {};
let shown: Record<string, string> = {};
let tellChange = (_chat: string) => {};
const heard: Record<string, (news: { data: unknown }) => void> = {};
let end: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  told = {};
  vi.spyOn(TUIChatService, 'newest').mockImplementation((chat, most) => told[chat]?.slice(-most));
  vi.spyOn(TUIChatService, 'restore').mockImplementation((chat, kept) => {
    shown[chat] = kept.map(({ sequence }) => sequence).join(' ');
  });
  vi.spyOn(TUIChatService, 'followChanges').mockImplementation((listener) => {
    tellChange = listener;
    return () => undefined;
  });
  const chat = { on: (event: string, hear: () => void) => (heard[event] = hear), off: () => {} };
  vi.spyOn(TUIChatEngine, 'getContext').mockReturnValue({ chat } as never);
  signIn('maya');
  end = keepMessages();
});
afterEach(() => {
  end();
  signIn('');
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function hear(chats: Record<string, IMMessage[]>) {
  told = chats;
  Object.keys(chats).forEach(tellChange);
  await vi.advanceTimersByTimeAsync(30_000);
}

/** The app starts again, without a line. */
async function restart(...chats: string[]) {
  const record = localStorage.getItem(RECORD) ?? '';
  signIn('');
  await vi.advanceTimersByTimeAsync(0);
  localStorage.setItem(RECORD, record);
  signIn('maya');
  await vi.advanceTimersByTimeAsync(0);
  [told, shown] = [{}, {}];
  chats.forEach(showKeptMessages);
  return shown;
}

it('shows the newest messages of a chat after a restart, unless some are there already', async () => {
  const unsent = { ...message('C2Cleo', 41), status: 'fail' } as IMMessage;
  const leo = Array.from({ length: 40 }, (_, at) => message('C2Cleo', at + 1));
  await hear({ C2Cleo: [...leo, unsent], C2Cann: [message('C2Cann', 1)] });
  // The history was cleared.
  await hear({ C2Cann: [] });
  const newest = Array.from({ length: 29 }, (_, at) => at + 12).join(' ');
  expect(await restart('C2Cleo', 'C2Cann')).toEqual({ C2Cleo: newest });
  [told, shown] = [{ C2Cleo: leo }, {}];
  showKeptMessages('C2Cleo');
  expect(shown).toEqual({});
});

it('writes nothing after another look at a chat that has no news', async () => {
  const chats = { C2Cleo: [message('C2Cleo', 1)] };
  await hear(chats);
  localStorage.removeItem(RECORD);
  await hear(chats);
  expect(localStorage.getItem(RECORD)).toBeNull();
});

it('has room for the last thirty chats, and for less of what is long', async () => {
  const chats = Array.from({ length: 32 }, (_, at) => `C2C${at}`);
  for (const chat of chats) await hear({ [chat]: [message(chat, 1)] });
  const long = 'x'.repeat(20_000);
  await hear({ C2Clong: [1, 2, 3].map((sequence) => message('C2Clong', sequence, long)) });
  const all = await restart(...chats, 'C2Clong');
  expect([Object.keys(all).length, all.C2C2, all.C2C3, all.C2Clong]).toEqual([
    30,
    undefined,
    '1',
    '2 3',
  ]);
});

it('lets go at once of what was recalled, deleted or cleared', async () => {
  const [recalled, deleted, kept] = [1, 2, 3].map((at) => message('C2Cleo', at, `words ${at}`));
  await hear({ C2Cleo: [recalled, deleted, kept] as IMMessage[], C2Cann: [message('C2Cann', 4)] });
  told = { C2Cleo: [{ ...recalled, isRevoked: true }, kept] as IMMessage[] };
  heard[EVENT.MESSAGE_REVOKED]?.({ data: [{ conversationID: 'C2Cleo' }] });
  // Nothing of this one is in memory.
  heard[EVENT.MESSAGE_DELETED]?.({ data: { conversationID: 'C2Cann' } });
  await vi.advanceTimersByTimeAsync(0);
  expect(localStorage.getItem(RECORD)?.match(/words \d|C2Cann/g)).toEqual(['words 3']);
  expect(await restart('C2Cleo')).toEqual({ C2Cleo: '1 3' });
});

it('leaves nothing behind at the sign-out', async () => {
  await hear({ C2Cleo: [message('C2Cleo', 1, 'a secret')] });
  expect(localStorage.getItem(RECORD)).toContain('a secret');
  tellChange('C2Cleo');
  signIn('');
  await vi.advanceTimersByTimeAsync(30_000);
  expect(localStorage.getItem(RECORD)).toBeNull();
});
