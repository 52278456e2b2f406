import { afterEach, expect, it, vi } from 'vitest';
import type { CustomMessage } from '@/chat/kinds/cards/cardKind';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { parseRedpacketCardPayload } from './cardPayloads';
import { isSecondCard } from './isSecondCard';

afterEach(() => {
  TUIStore.update(StoreName.CHAT, 'messageList', []);
  vi.restoreAllMocks();
});

it('shows one of the cards that a service has posted for a red packet: the first complete one, else the first', () => {
  const card = (ID: string, redpacketId: string, more: object = {}) => {
    const record = { elemType: 'redpacket', redpacketId, ...more };
    const payload = { data: JSON.stringify(record), description: '', extension: '' };
    return { ID, type: 'TIMCustomElem', payload, time: 1, record } as unknown as CustomMessage & {
      record: Record<string, unknown>;
    };
  };
  const full = { symbol: 'MDW', coverText: 'Hi' };
  const fuller = { ...full, targetUserId: '7' };
  const all = [card('a', '1'), card('b', '1', full), card('c', '1', fuller), card('d', '2')];
  TUIStore.update(StoreName.CHAT, 'messageList', all);
  vi.spyOn(TUIStore, 'getMessageModel').mockReturnValue({} as never);
  const shown = all.filter((message) => {
    const payload = parseRedpacketCardPayload(message.record);
    return payload && !isSecondCard(payload, message);
  });
  expect(shown.map(({ ID }) => ID)).toEqual(['b', 'd']);
});
