import { expect, it } from 'vitest';
import { cardFinder, type CustomMessage } from '@/chat/kinds/cards/cardKind';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { t } from '@/foundation/i18n/texts';
import type { AuthData } from '@/foundation/session/session.types';
import { redpacketTip } from './RedpacketTipBar';

it.each([
  { data: 'Leo 领取了红包', description: '' },
  { data: '', description: 'Leo 领取了红包' },
  { data: '', description: '', extension: 'Leo 领取了红包' },
])('a tip in words is read wherever they stand: %j', (payload) => {
  const message = { type: 'TIMCustomElem', from: 'leo', payload } as CustomMessage;
  expect(cardFinder(redpacketTip)({}, message)?.preview(t)).toBe('Leo opened a red packet');
});

it.each([
  ['its giver', 'maya', 'line'],
  ['a friend', 'leo', 'hidden'],
])('that a payment has failed is told to %s: %s', (_who, userId, placement) => {
  currentAuthRef.current = { im: { userId } } as AuthData;
  const message = { from: 'maya', conversationID: 'C2Cleo' } as CustomMessage;
  const tip = { elemType: 'redpacket_tip', tipType: 'fund_failed', failReason: 'confirm_timeout' };
  expect(cardFinder(redpacketTip)(tip, message)?.placement(message)).toBe(placement);
});
