import { expect, it } from 'vitest';
import { cardFinder, type CustomMessage } from '@/chat/kinds/cards/cardKind';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { redpacketTip } from './RedpacketTipBar';

it.each([
  ['its giver', 'maya', 'line'],
  ['a friend', 'leo', 'hidden'],
])('that a payment has failed is told to %s: %s', (_who, userId, placement) => {
  currentAuthRef.current = { im: { userId } } as AuthData;
  const message = { from: 'maya', conversationID: 'C2Cleo' } as CustomMessage;
  const tip = { elemType: 'redpacket_tip', tipType: 'fund_failed', failReason: 'confirm_timeout' };
  expect(cardFinder(redpacketTip)(tip, message)?.placement(message)).toBe(placement);
});
