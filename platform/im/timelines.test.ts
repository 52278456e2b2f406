/*
 * Checks how a conversation's list takes in pages and single messages. Each test opens a fresh
 * conversation with `open`, feeds it whole pages through `align` or loose messages through `put`,
 * and then reads the messages or the cursor. No chat service takes part: the actions of the
 * message models do nothing here.
 */
import { expect, it } from 'vitest';
import { TYPES } from './constants';
import { createMessageModels } from './messageModel';
import type { IMMessage } from './models';
import { createTimelines } from './timelines';

/**
 * Two calls with the same number give equal contents in different objects, which the test on kept
 * objects relies on. `change` comes last, so it overrides any default.
 */
const message = (sequence: number, change: Partial<IMMessage> = {}) =>
  ({
    ID: `m${sequence}`,
    conversationID: 'C2Cbo',
    type: TYPES.MSG_TEXT,
    payload: { text: String(sequence) },
    time: sequence,
    sequence,
    status: 'success',
    isRevoked: false,
    isPeerRead: false,
    ...change,
  }) as IMMessage;
/**
 * Both ends are included: `page(4, 6)` holds 4, 5 and 6 with the cursor m4. Only a page that
 * starts at 1 is complete.
 */
const page = (from: number, to: number) => ({
  messageList: Array.from({ length: to - from + 1 }, (_, index) => message(from + index)),
  nextReqMessageID: `m${from}`,
  isCompleted: from === 1,
});
const unused = async () => undefined;

function open() {
  const actions = { quote: () => undefined, revoke: unused, remove: unused, resend: unused };
  const timelines = createTimelines(createMessageModels(actions, String, String));
  const timeline = timelines.open('C2Cbo');
  return {
    timelines,
    timeline,
    ids: () => timeline.messages.map(({ ID }) => ID.slice(1)).join(' '),
  };
}

// In the first row the new page shares message 4 with the stored 1 to 4, so both join and the
// older cursor m1 stays. In the second, 5 and 6 would be missing between 4 and 7, so the stored
// page goes and the cursor becomes m7.
it.each([
  { newest: page(4, 6), shown: '1 2 3 4 5 6', cursor: 'm1' },
  { newest: page(7, 9), shown: '7 8 9 10', cursor: 'm7' },
])('a reopened conversation has no hole: $shown', ({ newest, shown, cursor }) => {
  const { timelines, timeline, ids } = open();
  timelines.align(timeline, page(1, 4));
  // An unsent message stays, whatever is read again around it.
  if (shown.endsWith('10')) timelines.put(timeline, [message(10, { status: 'fail' })]);
  timelines.align(timeline, newest);
  expect([ids(), timeline.cursor]).toEqual([shown, cursor]);
});

it('replaces what changed and keeps every other object', () => {
  const { timelines, timeline } = open();
  timelines.align(timeline, page(1, 3));
  const before = timeline.messages;
  expect(timelines.put(timeline, [message(2), message(3, { isPeerRead: true })])).toBe(true);
  // Message 2 came again with the same contents, so its old object stays; only message 3 really
  // changed.
  expect(timeline.messages.map((one, at) => one === before[at])).toEqual([true, true, false]);
  expect(timelines.put(timeline, [message(1)])).toBe(false);
});

it('a page that was read before a recall does not take the recall back', () => {
  const { timelines, timeline } = open();
  timelines.align(timeline, page(1, 2));
  timelines.put(timeline, [message(2, { isRevoked: true, revoker: 'bo' })]);
  timelines.align(timeline, page(1, 3));
  expect(timeline.messages.map(({ isRevoked }) => isRevoked)).toEqual([false, true, false]);
});
