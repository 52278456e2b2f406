/*
 * Checks that sequence decides the order of messages, with time and then ID stepping in where one
 * is missing, and that merging a batch keeps this order.
 */
import { expect, it } from 'vitest';
import { compareMessages, placeMessages } from './messageOrder';

const message = (ID: string, time: number, sequence?: number) => ({ ID, time, sequence });
const ids = (list: { ID: string }[]) => list.map(({ ID }) => ID).join(' ');

it('orders by place, with unsent ones by their time, then id', () => {
  // At time 5, "c" and "d" have no sequence, so they follow "a" (9) and "b" (12) but precede
  // "late", whose time is 6.
  const list = [
    message('d', 5),
    message('c', 5),
    message('late', 6, 30),
    message('b', 5, 12),
    message('a', 5, 9),
    message('early', 4, 1),
  ];
  expect(ids(list.sort(compareMessages))).toBe('early a b c d late');
});

it('what follows a message from a clock that was ahead stands below it', () => {
  const list = [message('now', 10, 1), message('ahead', 9999, 2)];
  expect(ids(placeMessages(list, [], [message('now too', 11, 3)]))).toBe('now ahead now too');
});

// Each pair in `added` is time, then sequence; batches come newest first, so the merge has to sort
// them.
it.each([
  {
    event: 'new messages join at the end',
    removed: [],
    added: [
      [7, 4],
      [6, 3],
    ],
    result: '1 2 3 4',
  },
  {
    event: 'an older page joins in front',
    removed: [],
    added: [
      [2, 0],
      [1, -1],
    ],
    result: '-1 0 1 2',
  },
  { event: 'a missed message goes between', removed: [], added: [[4, 1.5]], result: '1 1.5 2' },
  {
    event: 'a sent message moves to its final place',
    removed: [0],
    added: [[4, 3]],
    result: '2 3',
  },
])('$event', ({ removed, added, result }) => {
  const list = [message('1', 3, 1), message('2', 5, 2)];
  // A shallow copy is enough to show that the merge leaves the input array's entries and order
  // alone.
  const before = [...list];
  // Removal goes by object identity, so `removed` indexes pick the very objects in `list`.
  const next = placeMessages(
    list,
    removed.map((at) => list[at]!),
    added.map(([time, sequence]) => message(String(sequence), time!, sequence)),
  );
  expect(ids(next)).toBe(result);
  expect(list).toEqual(before);
});
