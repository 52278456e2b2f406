import { expect, it } from 'vitest';
import {
  classifyMessageListChange,
  createPresentationController,
  findNewOutgoingRenderKey,
  getMessageRenderKey,
  type MessageListChangeType,
  type PlacedMessage,
} from './presentation';

/** "a1/7" is message a, written at 1, the 7th of its chat; a capital letter is one's own, with "?" still on its way. */
const list = (words: string): PlacedMessage[] =>
  words
    .split(' ')
    .filter(Boolean)
    .map((word) => ({
      ID: word[0]?.toLowerCase() ?? '',
      time: parseInt(word.slice(1)),
      flow: word[0] === word[0]?.toLowerCase() ? 'in' : 'out',
      sequence: word.endsWith('?') ? undefined : Number(word.split('/')[1] ?? 1),
    }));
const ids = (messages: readonly PlacedMessage[]) => messages.map(({ ID }) => ID).join('');

it.each<[string, string, string, string, MessageListChangeType]>([
  ['an older page goes on top', 'a2 b3', 'x1 a2 b3', 'xab', 'PREPEND'],
  ['a new message goes below', 'a2 b3', 'a2 b3 y4', 'aby', 'APPEND'],
  ['both at once', 'a2 b3', 'x1 a2 b3 y4', 'xaby', 'PREPEND_APPEND'],
  ['shown rows never change places', 'a1 b2 c3', 'b2 a1 c3', 'abc', 'UNCHANGED'],
  ['nor when a new one comes with it', 'a1 b2 c3', 'b2 a1 c3 y4', 'abcy', 'APPEND'],
  ['a removed one goes', 'a1 b2 c3', 'a1 c3', 'ac', 'REMOVE_REORDER'],
  ['a filled gap shows where it belongs', 'a1 b5 c6', 'a1 x3 b5 c6', 'axbc', 'REMOVE_REORDER'],
  ['one as old as the newest goes below', 'a1 b2 c6', 'a1 x6 b2 c6', 'abcx', 'APPEND'],
  ['unless it came before it', 'a1/1 C6/3', 'a1/1 x6/2 C6/3', 'axc', 'REMOVE_REORDER'],
  ['as does one without a time', 'a1 b2 c6', 'a1 x0 b2 c6', 'abcx', 'APPEND'],
  ['a sent one goes where others see it', 'a1 B2? c3', 'a1 c3 B4', 'acb', 'REMOVE_REORDER'],
  ['whatever comes with it', 'a1 B2? c3 D4?', 'a1 c3 B5 D5 e6', 'acbde', 'REMOVE_REORDER'],
  ['but moves no other', 'a1 c3 b2 D4?', 'a1 b2 D4 c3', 'acbd', 'UNCHANGED'],
  ['nor while it is on its way', 'a1 B2? c3', 'a1 c3 B2?', 'abc', 'UNCHANGED'],
  ['nothing in common', 'a1 b2', 'x8 y9', 'xy', 'REMOVE_REORDER'],
  ['the first messages', '', 'a1', 'a', 'RESET'],
])('%s', (_name, before, after, shown, change) => {
  const controller = createPresentationController<PlacedMessage>();
  controller.ingest(list(before), false);
  expect([controller.ingest(list(after), false), ids(controller.shown())]).toEqual([change, shown]);
});

it('what comes while the list moves waits, and comes in one step', () => {
  const controller = createPresentationController<PlacedMessage>();
  controller.ingest(list('a1 b2'), false);
  for (const next of ['a1 b2 c3', 'x0 a1 b2 c3', 'x0 a1 b2 c3 d4']) {
    expect(controller.ingest(list(next), true)).toBeUndefined();
  }
  expect(ids(controller.shown())).toBe('ab');
  expect([controller.commitPending(), ids(controller.shown())]).toEqual([
    'PREPEND_APPEND',
    'xabcd',
  ]);
  expect([controller.commitPending(), controller.hasPending()]).toEqual([undefined, false]);
});

it.each([
  ['a1 b2', 'a1 b2 c3 D4 E5', 'msg:d'],
  ['a1 b2', 'a1 D2 b2', undefined],
  ['', 'D1', undefined],
])('own new words after %s in %s: %s', (before, after, key) => {
  expect(findNewOutgoingRenderKey(list(before), list(after))).toBe(key);
});

it('names rows by their messages', () => {
  expect(classifyMessageListChange([], [])).toBe('UNCHANGED');
  expect([{ ID: 'a' }, { ID: '' }].map(getMessageRenderKey)).toEqual(['msg:a', 'msg:unknown']);
});
