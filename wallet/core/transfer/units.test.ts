/*
 * Pins the conversion between written amounts and whole units: exact in both directions, and
 * refused with a reason rather than rounded.
 */
import { expect, it } from 'vitest';
import { fromUnits, toUnits } from './units';

it.each([
  ['0.1', 18, 100_000_000_000_000_000n],
  ['1.5', 6, 1_500_000n],
  ['5', 0, 5n],
  ['.5', 1, 5n],
  ['1.500', 1, 15n],
  ['123456789012345678.123456789012345678', 18, 123456789012345678123456789012345678n],
])('%s with %i decimals is exact', (amount, decimals, units) => {
  expect(toUnits(amount, decimals)).toBe(units);
  // Compares units rather than text, since ".5" comes back as "0.5" and "1.500" as "1.5".
  expect(toUnits(fromUnits(units, decimals), decimals)).toBe(units);
});

it.each(['', '.', '1,5', '-1', '1e3', '0x1', 'NaN'])('"%s" is no amount', (amount) => {
  expect(() => toUnits(amount, 18)).toThrow(expect.objectContaining({ reason: 'invalidAmount' }));
});

it('never rounds what a token can’t hold', () => {
  expect(() => toUnits('0.1234567', 6)).toThrow(
    expect.objectContaining({ reason: 'tooManyDecimals' }),
  );
});
