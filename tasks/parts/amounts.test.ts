/*
 * Pins how amounts are cut, tidied and grouped for display, and how a balance becomes whole
 * points.
 */
import { expect, it } from 'vitest';
import { formatTaskCenterAmount, formatBalance, wholePoints } from './amounts';

it.each([
  ['1.500000', '1.5'],
  ['0.9999999', '0.999999'],
  ['0.0000001', '0'],
  ['123456789012345678901.5', '123456789012345678901.5'],
  ['-0.0000001', '0'],
  ['-3.20', '-3.2'],
  ['abc', 'abc'],
  ['', '0'],
  [undefined, '0'],
])('the amount %j shows as %s', (amount, shown) => {
  expect(formatTaskCenterAmount(amount)).toBe(shown);
});

it('groups digits, and lets nobody spend part of a point', () => {
  // Cutting, not rounding, turns .899 into .89, and text that is no number gives 0 points.
  expect([formatBalance('-1234567.899'), formatBalance(1200)]).toEqual(['-1,234,567.89', '1,200']);
  expect(['10.6', '-3', 'x'].map(wholePoints)).toEqual([10, 0, 0]);
});
