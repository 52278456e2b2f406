import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import { EVENT } from '@/platform/im/constants';
import { TUIChatEngine } from '@/platform/im/engine';
import { whenRedpacketDecided } from '@/redpacket/cards/pendingRedpacketCards';
import { paymentNews } from '@/redpacket/funding/paymentNews';
import { followCards } from './followCards';
import { redpacketSyncTasks } from './syncTasks';

const CHAT = 'GROUPhikers';
const heard: Record<string, (news: { data: unknown }) => void> = {};
/**
 * An empty page that is also the last one: no card is ever found, and no older pages are asked
 * for.
 */
const getMessageList = vi.fn(async () => ({
  code: 0,
  data: { messageList: [], nextReqMessageID: '', isCompleted: true },
}));
/**
 * An empty id signs out. The ref changes before the observers hear of it, so one that reads it
 * finds the new account.
 */
const signIn = (userId: string) => {
  const session = { im: { userId }, user: { id: userId, wallets: [] }, accessToken: 't' };
  currentAuthRef.current = userId ? (session as unknown as AuthData) : null;
  notifySessionObservers(currentAuthRef.current, 'changed');
};
let end: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  queryClient.clear();
  getMessageList.mockClear();
  const on = (event: string, hear: () => void) => (heard[event] = hear);
  const chat = { isReady: () => true, getMessageList, on, off: () => {} };
  vi.spyOn(TUIChatEngine, 'getContext').mockReturnValue({ chat } as never);
  const items = [{ redpacketId: 'gift', status: 'funded' }];
  // "funded" rather than "created": with an unpaid packet the look would end before it reads any
  // page.
  vi.stubGlobal('fetch', async () => Response.json({ data: { items } }));
  signIn('maya');
  end = followCards();
  const funding = { redpacketId: 'gift', conversationID: CHAT, anchor: 3 };
  paymentNews.set({ funding, is: 'reported' });
});
afterEach(async () => {
  end();
  signIn('');
  // Lookups that still gather would wait for ever, and those of other tests with them.
  await vi.advanceTimersByTimeAsync(100);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const message = (card: object) => {
  const payload = { data: JSON.stringify({ redpacketId: 'gift', ...card }) };
  // One above the anchor of 3, so the message is newer than the payment.
  const place = { sequence: 4, conversationID: CHAT };
  return { ID: 'any', type: 'TIMCustomElem', from: 'maya', payload, ...place };
};
const posted = message({ elemType: 'redpacket' });
const refusal = {
  elemType: 'redpacket_tip',
  tipType: 'fund_failed',
  failReason: 'on_chain_reverted',
};

it.each([
  ['told', EVENT.MESSAGE_CHANGED, [posted]],
  ['never to come', EVENT.MESSAGE_CHANGED, [message(refusal)]],
  ['deleted', EVENT.MESSAGE_DELETED, { conversationID: CHAT, IDs: ['gift'] }],
  ['cleared with its chat', EVENT.MESSAGE_DELETED, { conversationID: CHAT }],
  ['in a chat that was left', EVENT.CONVERSATION_DELETED, [CHAT]],
  [
    'in a group that is over',
    EVENT.CONVERSATION_LIST_UPDATED,
    [{ conversationID: CHAT, ending: 'removed' }],
  ],
])('a card that is %s is no longer looked for', async (_what, event, data) => {
  heard[event]?.({ data });
  // Runs past the looks due 1000, 3000 and 8000 ms after the payment; each must find nothing left
  // to seek.
  await vi.advanceTimersByTimeAsync(60_000);
  expect([redpacketSyncTasks(), getMessageList.mock.calls]).toEqual([[], []]);
});

// "late" comes with its card, "gift" without: clearing the chat drops only "gift".
it('a card that is still being paid for is looked for also once its chat was cleared', () => {
  const card = JSON.stringify({ elemType: 'redpacket', redpacketId: 'late' });
  const funding = { redpacketId: 'late', conversationID: CHAT, anchor: 3, card };
  paymentNews.set({ funding, is: 'reported' });
  heard[EVENT.MESSAGE_DELETED]?.({ data: { conversationID: CHAT } });
  expect(redpacketSyncTasks().map(({ redpacketId }) => redpacketId)).toEqual(['late']);
});

it('takes nobody else’s word that the payment of a card has failed', () => {
  // The same refusal ends the search in the table above, where it comes from maya herself.
  heard[EVENT.MESSAGE_RECEIVED]?.({ data: [{ ...message(refusal), from: 'leo' }] });
  expect(redpacketSyncTasks()).toHaveLength(1);
});

it('looks for a card soon after its payment, and for nothing once another user is here', async () => {
  // Past the look at 1000 ms, but before the one at 3000, which then falls into leo's session.
  await vi.advanceTimersByTimeAsync(1500);
  const looks = getMessageList.mock.calls.length;
  expect(looks).toBeGreaterThan(0);
  signIn('leo');
  await vi.advanceTimersByTimeAsync(60_000);
  expect([redpacketSyncTasks(), getMessageList.mock.calls.length]).toEqual([[], looks]);
  signIn('maya');
  // No time has to pass, but the stored tasks are read through promises that must settle first.
  await vi.advanceTimersByTimeAsync(0);
  expect(redpacketSyncTasks()).toMatchObject([{ redpacketId: 'gift', anchor: { sequence: 3 } }]);
});

it('a look ends with its account, whatever it was waiting for', async () => {
  let answer = () => {};
  vi.stubGlobal('fetch', async () => {
    await new Promise<void>((resolve) => (answer = resolve));
    return Response.json({ data: { items: [{ redpacketId: 'gift', status: 'funded' }] } });
  });
  // The look has begun and now hangs in fetch, before its first page.
  await vi.advanceTimersByTimeAsync(1500);
  signIn('leo');
  // The answer arrives under leo: the look checks the account again after this wait and stops.
  answer();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(getMessageList).not.toHaveBeenCalled();
});

it('calls no payment confirmed because another one is', async () => {
  const items = [
    { redpacketId: 'gift', status: 'funded' },
    { redpacketId: 'late', status: 'created' },
  ];
  vi.stubGlobal('fetch', async () => Response.json({ data: { items } }));
  const card = JSON.stringify({ elemType: 'redpacket', redpacketId: 'late' });
  const funding = { redpacketId: 'late', conversationID: CHAT, anchor: 3, card };
  paymentNews.set({ funding, is: 'reported' });
  const decided = vi.fn();
  void whenRedpacketDecided('late').then(decided);
  await vi.advanceTimersByTimeAsync(10_000);
  // Shows that a look took place, as "gift" is funded; without it the next check would pass even
  // if nothing had run.
  expect(getMessageList).toHaveBeenCalled();
  expect(decided).not.toHaveBeenCalled();
});
