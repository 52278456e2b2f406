import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { redpacketCardQuery } from '@/redpacket/cards/cardQuery';
import { TUIChatEngine } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models/messages';
import { createCardScanner } from './cardScanner';

const CHAT = 'GROUPhikers';
const PAGE = 20;
/** Of the chat, by their sequences. */
let messages: IMMessage[] = [];
let pages = 0;
let isLost = false;
const write = (data: object = {}) => {
  const payload = { data: JSON.stringify(data), description: '', extension: '' };
  const sequence = messages.length + 1;
  const message = { ID: `m${sequence}`, type: 'TIMCustomElem', payload, sequence };
  messages.push({ ...message, conversationID: CHAT } as IMMessage);
};
const talk = (count: number) => Array.from({ length: count }, () => write());

async function getMessageList({ nextReqMessageID }: { nextReqMessageID?: string }) {
  pages += 1;
  if (isLost) throw new Error('lost');
  const before = messages.filter(({ sequence = 0 }) => sequence < Number(nextReqMessageID ?? 1e9));
  const messageList = before.slice(-PAGE);
  const next = String(messageList[0]?.sequence ?? '');
  const data = { messageList, nextReqMessageID: next, isCompleted: before.length <= PAGE };
  return { code: 0, data };
}

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  queryClient.clear();
  [messages, pages, isLost] = [[], 0, false];
  currentAuthRef.current = { im: { userId: 'maya' }, accessToken: 't' } as AuthData;
  const chat = { isReady: () => true, getMessageList, on: () => {}, off: () => {} };
  vi.spyOn(TUIChatEngine, 'getContext').mockReturnValue({ chat } as never);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  currentAuthRef.current = null;
});

const told = (redpacketId: string, status: string) =>
  queryClient.setQueryData(redpacketCardQuery(redpacketId).queryKey, { status } as never);

/** After a payment, when the chat had so many messages. */
function payAt(sequence: number, status = 'funded') {
  told('gift', status);
  vi.stubGlobal('fetch', async () =>
    Response.json({ data: { items: [{ redpacketId: 'gift', status }] } }),
  );
  const scanner = createCardScanner('maya', () => true);
  const task = { redpacketId: 'gift', conversationID: CHAT, createdAt: 0, anchor: { sequence } };
  scanner.tasks.set('gift', { ...task, state: 'active-scan' });
  return scanner;
}
const pagesAfter = async (milliseconds: number) => {
  const before = pages;
  await vi.advanceTimersByTimeAsync(milliseconds);
  return pages - before;
};
const card = { elemType: 'redpacket', redpacketId: 'gift' };

it('finds a card behind all that was written since, and reads nothing more', async () => {
  talk(10);
  const scanner = payAt(10);
  talk(5);
  write(card);
  talk(45);
  void scanner.wake(CHAT, 'fund-fast');
  expect(await pagesAfter(1000)).toBe(3);
  expect(scanner.tasks.get('gift')).toMatchObject({
    state: 'tim-confirmed',
    confirmedMessage: { messageID: 'm16', sequence: 16 },
  });
  expect(await pagesAfter(600_000)).toBe(0);
});

it('reads what has come since the last look, not the whole way back, and ever more rarely', async () => {
  const scanner = payAt(0);
  talk(30);
  void scanner.wake(CHAT, 'fund-fast');
  expect(await pagesAfter(1000)).toBe(2);
  talk(25);
  expect(await pagesAfter(2000)).toBe(2);
  expect(await pagesAfter(6000)).toBe(3);
  expect([await pagesAfter(60_000), await pagesAfter(60_000)]).toEqual([1, 0]);
  write(card);
  void scanner.wake(CHAT, 'enter-conversation');
  expect(await pagesAfter(1000)).toBe(1);
  expect(scanner.tasks.get('gift')?.state).toBe('tim-confirmed');
});

it.each([
  ['is still to be confirmed', 'created', true],
  ['was paid back', 'refunded', false],
])('reads no page for a red packet that %s', async (_what, status, isSought) => {
  const scanner = payAt(0, status);
  void scanner.wake(CHAT, 'fund-fast');
  expect([await pagesAfter(30_000), scanner.tasks.has('gift')]).toEqual([0, isSought]);
});

it.each([
  ['all shares are taken', 'completed', false],
  ['some are left', 'funded', true],
])('a card that its giver has deleted elsewhere, and %s', async (_what, status, isSought) => {
  const scanner = payAt(10, status);
  talk(45);
  void scanner.wake(CHAT, 'fund-fast');
  expect([await pagesAfter(1000), scanner.tasks.has('gift')]).toEqual([2, isSought]);
});

it('leaves a line that fails alone for ever longer, until it is woken', async () => {
  const scanner = payAt(0);
  isLost = true;
  void scanner.wake(CHAT, 'fund-fast');
  expect(await pagesAfter(1000)).toBe(1);
  expect([await pagesAfter(5000), await pagesAfter(28_000), await pagesAfter(4000)]).toEqual([
    1, 0, 1,
  ]);
  void scanner.wake(CHAT, 'im-reconnect');
  expect([await pagesAfter(100), await pagesAfter(5000)]).toEqual([1, 1]);
});

it('goes on after a restart where it has stopped', async () => {
  const scanner = payAt(0);
  talk(200);
  void scanner.wake(CHAT, 'fund-fast');
  expect(await pagesAfter(1000)).toBe(4);
  const next = createCardScanner('maya', () => true);
  void next.wake(CHAT, 'lifecycle');
  await pagesAfter(1000);
  expect(next.plans.get(CHAT)?.gaps).toEqual([{ nextReqMessageID: '61', stopAt: 0 }]);
});
