import { expect, it } from 'vitest';
import { moveItem, dropIndexOf } from './dragOrder';

const five = { side: 100, count: 5 };

it.each([
  ['one place to the right', 0, { x: 108, y: 0 }, 1],
  ['less than half a place', 0, { x: 49, y: 0 }, 0],
  ['beyond the right edge', 1, { x: 900, y: 0 }, 2],
  ['below the last row', 0, { x: 0, y: 900 }, 3],
  ['into the empty end of the last row', 0, { x: 900, y: 900 }, 4],
  ['up and to the left', 4, { x: -900, y: -900 }, 0],
])('a picture dragged %s', (_where, origin, by, target) => {
  expect(dropIndexOf(five, origin, by)).toBe(target);
});

it('moves one and keeps the order of the others', () => {
  expect([moveItem([1, 2, 3, 4], 0, 2), moveItem([1, 2, 3, 4], 3, 0)]).toEqual([
    [2, 3, 1, 4],
    [4, 1, 2, 3],
  ]);
});
