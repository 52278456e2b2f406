/*
 * Checks how pages from the service, live messages and messages kept on the device merge into one
 * timeline. Records are built from a sequence number that also gives their ID, so a list such as
 * "7 8 9" shows order and holes at a glance. Each case starts from `open`, with an empty timeline
 * of its own.
 */
import { expect, it } from 'vitest';
import { TYPES } from '@/platform/im/constants';
import { createMessageModels } from './messageModel';
import type { IMMessage } from '@/platform/im/models/messages';
import { createTimelines, oldestRead } from './timelines';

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
const unsent = (time: number) => message(time, { status: 'fail', sequence: undefined });
/**
 * `page(4, 6)` holds 4, 5 and 6 with "4" as its cursor; only a page from 1 is the last one.
 */
const page = (from: number, to: number) => ({
  messageList: Array.from({ length: to - from + 1 }, (_, index) => message(from + index)),
  nextReqMessageID: String(from),
  isCompleted: from === 1,
});
const unused = async () => undefined;

function open() {
  const actions = { quote: () => undefined, revoke: unused, remove: unused, resend: unused };
  const timelines = createTimelines(
    createMessageModels(actions, () => 'ann', String, {
      stickerUrl: String,
      isOwnFile: () => true,
    }),
    () => 'C2Cbo',
  );
  const timeline = timelines.open('C2Cbo');
  return {
    timelines,
    timeline,
    // Drops the "m" of each ID, so "mdeleted" reads "deleted".
    ids: () => timeline.messages.map(({ ID }) => ID.slice(1)).join(' '),
  };
}

// Messages 1 to 4 are known first. A page from 4 or 3 touches them and is joined on, with the
// cursor still at 1; one from 7 leaves 5 and 6 unknown, so it replaces them.
it.each([
  { newest: page(4, 6), shown: '1 2 3 4 5 6', cursor: '1' },
  { newest: page(7, 9), shown: '7 8 9 10', cursor: '7' },
  // It came in live after a long absence, and the newest page holds it too.
  { newest: page(7, 9), live: 9, shown: '7 8 9 10', cursor: '7' },
  { newest: page(3, 9), live: 9, shown: '1 2 3 4 5 6 7 8 9', cursor: '1' },
])('a reopened conversation has no hole: $shown', ({ newest, live, shown, cursor }) => {
  const { timelines, timeline, ids } = open();
  timelines.align(timeline, page(1, 4));
  // An unsent message stays, whatever is read again around it.
  if (shown.endsWith('10')) timelines.put(timeline, [unsent(10)]);
  if (live) {
    // The gap is marked while 4 is still the newest. After the live 9 it would start there, and 7
    // would seem to connect.
    timelines.markGap('C2Cbo');
    timelines.put(timeline, [message(live)]);
  }
  timelines.align(timeline, newest);
  expect([ids(), timeline.cursor]).toEqual([shown, cursor]);
});

it.each([
  // Nothing vouches for the oldest ones yet: more must be read first.
  { newest: page(4, 9), isParted: true, shown: '4 5 6 7 8 9 20' },
  { newest: page(1, 6), isParted: false, shown: '1 2 3 4 5 6 20' },
])('what the device had kept gives way to $shown', ({ newest, isParted, shown }) => {
  const { timelines, timeline, ids } = open();
  timelines.restore(timeline, [message(2), message(3), { ...message(4), ID: 'mdeleted' }]);
  timelines.put(timeline, [unsent(20)]);
  expect([ids(), timelines.newest('C2Cbo', 9)]).toEqual(['2 3 deleted 20', undefined]);
  expect(timelines.isParted(timeline, newest)).toBe(isParted);
  timelines.align(timeline, newest);
  // The page has set a cursor, so kept messages that arrive late are refused.
  timelines.restore(timeline, [message(2)]);
  expect(ids()).toBe(shown);
});

// Pages have read the 71 messages from 70 to 140; 3 and 8 stand alone before them. Closing keeps
// the last 60, which begin at 81.
it('pages go on from where they were, whatever was looked up further back', () => {
  const { timelines, timeline } = open();
  timelines.align(timeline, page(70, 140));
  timelines.put(timeline, [message(3), message(8)]);
  expect(oldestRead(timeline)?.sequence).toBe(70);
  timelines.close('C2Cbo');
  expect([timeline.messages.length, timeline.cursor]).toEqual([60, '81']);
});

it('replaces what changed and keeps every other object', () => {
  const { timelines, timeline } = open();
  timelines.align(timeline, page(1, 3));
  const before = timeline.messages;
  expect(timelines.put(timeline, [message(2), message(3, { isPeerRead: true })])).toBe(true);
  expect(timeline.messages.map((one, at) => one === before[at])).toEqual([true, true, false]);
  expect(timelines.put(timeline, [message(1)])).toBe(false);
});

// The older page differs in `isRevoked`, so it counts as news for message 2; the recall is carried
// over into the new model.
it('a page that was read before a recall does not take the recall back', () => {
  const { timelines, timeline } = open();
  timelines.align(timeline, page(1, 2));
  timelines.put(timeline, [message(2, { isRevoked: true, revoker: 'bo' })]);
  timelines.align(timeline, page(1, 3));
  expect(timeline.messages.map(({ isRevoked }) => isRevoked)).toEqual([false, true, false]);
});
