import { beforeEach, expect, it } from 'vitest';
import { TYPES } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { actionsOffered, canForward } from './messageActionRules';
import {
  enterMessageMultiSelectMode,
  exitMessageMultiSelectMode,
  getSelectedForwardMessages,
  messageMultiSelect,
  toggleMessageSelection,
} from './multiSelect';
import { placePopover } from './popoverPlace';

const NOW = 1_800_000_000;
const message = (fields: Partial<ChatMessage>) =>
  ({
    ID: 'a',
    type: 'TIMTextElem',
    flow: 'out',
    status: 'success',
    time: NOW,
    ...fields,
  }) as ChatMessage;

it.each([
  ['an own text', { time: NOW - 299 }, {}, 'copy forward quote multiSelect recall delete'],
  ['an own text of five minutes', { time: NOW - 300 }, {}, 'copy forward quote multiSelect delete'],
  [
    'one on a phone whose clock is ten minutes slow',
    { time: NOW + 600 },
    {},
    'copy forward quote multiSelect recall delete',
  ],
  ['a failed text', { status: 'fail' }, {}, 'copy forward quote recall delete'],
  [
    "a friend's voice",
    { flow: 'in', type: TYPES.MSG_AUDIO },
    {},
    'copy forward quote multiSelect audioToText audioEarpiece delete',
  ],
  [
    "a member's old picture, for an admin",
    { flow: 'in', type: TYPES.MSG_IMAGE, time: 1 },
    { isGroup: true, role: 'Admin' },
    'copy forward quote multiSelect recall delete',
  ],
  [
    "a member's message of an unknown kind, for an admin",
    { flow: 'in', type: 'TIMPollElem' },
    { isGroup: true, role: 'Admin' },
    'recall delete',
  ],
  [
    'the same for a member',
    { flow: 'in', type: TYPES.MSG_IMAGE },
    { isGroup: true, role: 'Member' },
    'copy forward quote multiSelect delete',
  ],
] as const)('offers for %s', (_what, fields, situation, expected) => {
  const offered = actionsOffered(message(fields as Partial<ChatMessage>), {
    now: NOW + 0.9,
    isGroup: false,
    ...situation,
  });
  expect(offered.join(' ')).toBe(expected);
});

it('forwards a card that speaks for Vorna within a history, not alone', () => {
  const payload = { data: '{"businessID":"vorna_wallet_receive","amount":1}' };
  const receipt = message({ type: TYPES.MSG_CUSTOM, from: 'administrator', payload } as object);
  expect([[], [receipt], [message({})], [receipt, message({})]].map(canForward)).toEqual([
    false,
    false,
    true,
    true,
  ]);
});

const window = { width: 390, height: 844 };
it.each([
  ['above a bubble with room there', { y: 400, height: 60 }, true, 290],
  ['below one near the top', { y: 90, height: 60 }, false, 160],
  ['at the top edge of one that fills the screen', { y: 40, height: 800 }, true, 36],
  ['at the lower edge when there is more room', { y: 60, height: 690 }, false, 698],
])('the menu stands %s', (_where, bubble, isAbove, top) => {
  const place = placePopover({
    window,
    insets: { top: 24, bottom: 34 },
    bubble: { x: 200, width: 180, ...bubble },
    panel: { width: 330, height: 100 },
    isMine: true,
  });
  expect(place).toEqual({ isAbove, top, left: 48, arrow: 290 });
});

beforeEach(exitMessageMultiSelectMode);

it('keeps picked messages in the order of picking', () => {
  const [a, b] = [message({ ID: 'a' }), message({ ID: 'b' })];
  toggleMessageSelection(a);
  expect(messageMultiSelect.get().selected.size).toBe(0);
  enterMessageMultiSelectMode(a);
  for (const one of [b, a, a, message({ ID: 'c', isRevoked: true })]) toggleMessageSelection(one);
  expect(getSelectedForwardMessages()).toEqual([b, a]);
  enterMessageMultiSelectMode(message({ status: 'unSend' }));
  expect(messageMultiSelect.get()).toMatchObject({ active: true, selected: new Map() });
});
