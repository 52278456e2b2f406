import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { delay } from '@/foundation/flow/withTimeout';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import { StoreName } from '@/platform/im/constants';
import { TUIChatEngine, TUIStore } from '@/platform/im/engine';
import { paymentNews } from '@/redpacket/funding/paymentNews';
import { removePendingRedpacketCard } from './pendingRedpacketCards';

const CHAT = 'GROUPhikers';
const signIn = (auth: AuthData | null) => {
  currentAuthRef.current = auth;
  notifySessionObservers(auth, 'changed');
};
const show = (conversationID: string, messages: readonly unknown[]) => {
  TUIStore.update(StoreName.CONV, 'currentConversationID', conversationID);
  TUIStore.update(StoreName.CHAT, 'messageList', messages as never);
};
const shown = () => TUIStore.getData(StoreName.CHAT, 'messageList').map(({ ID }) => ID);

afterEach(() => {
  show('', []);
  signIn(null);
  vi.restoreAllMocks();
});

// Other tests leave records of their own people.
const payer = { im: { userId: 'payer' }, user: { id: '1', wallets: [] } } as unknown as AuthData;
const card = JSON.stringify({ elemType: 'redpacket', redpacketId: 'gift' });
const funding = { redpacketId: 'gift', conversationID: CHAT, card };

beforeEach(() => {
  const createCustomMessage = (draft: object) => ({ ...draft, type: 'TIMCustomElem' });
  vi.spyOn(TUIChatEngine, 'getContext').mockReturnValue({ chat: { createCustomMessage } } as never);
  signIn(payer);
  show(CHAT, []);
});

it('a payment that has failed says so in its chat also after a restart', async () => {
  paymentNews.set({ funding, is: 'reported' });
  paymentNews.set({ funding, is: 'refused' });
  await delay(50);
  signIn(null);
  show(CHAT, []);
  signIn(payer);
  const [failed] = await vi.waitFor(() => {
    expect(shown()).toEqual(['gift']);
    return TUIStore.getData(StoreName.CHAT, 'messageList');
  });
  expect(JSON.stringify(failed?.payload)).toContain('failed');
  removePendingRedpacketCard('gift');
});

it('a payment that was given up while its chat was closed has no card there any more', () => {
  paymentNews.set({ funding, is: 'reported' });
  expect(shown()).toEqual(['gift']);
  const asLeft = TUIStore.getData(StoreName.CHAT, 'messageList');
  show('', []);
  paymentNews.set({ funding, is: 'dropped' });
  show(CHAT, asLeft);
  expect(shown()).toEqual([]);
});
