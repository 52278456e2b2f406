import { expect, it } from 'vitest';
import {
  formatFeeWei,
  formatShortFee,
  leavesNoFee,
  validateAmount,
  normalizeAmountInput,
} from './amount';

it.each([
  ['.', '0.'],
  ['07', '7'],
  ['00', '0'],
  ['1.2.3', '1.23'],
  ['1,5', '1.5'],
  ['1x', '1'],
  ['１。５', '1.5'],
  ['1234567890123456789', '123456789012345678'],
  ['123456789012345678.', '123456789012345678.'],
])('typing %s leaves %s', (keys, expected) => {
  expect([...keys].reduce((amount, key) => normalizeAmountInput(amount, amount + key), '')).toBe(
    expected,
  );
});

it.each([
  ['1,5', '1.5'],
  ['0,125', '0.125'],
  ['$1,234.56', '1234.56'],
  ['1,234,567', '1234567'],
  ['1.234,5 TUSD', '1234.5'],
  ['-5', '7'],
  ['0.100000000000000001', '0.100000000000000001'],
  ['.5', '0.5'],
  ['12 5', '7'],
  ['1e5', '7'],
])('pasting %s over 7 leaves %s', (pasted, expected) => {
  expect(normalizeAmountInput('7', pasted)).toBe(expected);
});

it('pays no pasted amount that can be read in two ways', () => {
  const pasted = normalizeAmountInput('', '1,234');
  expect(validateAmount(pasted, { balance: '5000', decimals: 18 })).toBe('unclear');
});

it.each([
  ['0.', '5', 18, 'missing'],
  ['0.3', '0.3', 18, undefined],
  ['0.300000000000000001', '0.3', 18, 'exceedsBalance'],
  ['1.0000001', '5', 6, 'tooFine'],
  ['1.5000000', '5', 6, undefined],
  ['9', null, null, undefined],
])('%s of %s with %s decimals: %s', (amount, balance, decimals, expected) => {
  expect(validateAmount(amount, { balance, decimals })).toBe(expected);
});

it('shows what the network takes', () => {
  expect(formatFeeWei('0', '')).toBe('<0.000001');
  expect(formatFeeWei('21000000000000', 'HBR')).toBe('0.000021 HBR');
  const fees = ['0', '1', '10500000000000000', '2000000000000000000'];
  expect(fees.map((fee) => formatShortFee(fee, ''))).toEqual(['0', '<0.000001', '0.0105', '2']);
});

it.each([
  ['0.5', 'native', true],
  ['0.499979', 'native', false],
  ['0.5', '0xaa', false],
])('sending %s of 0.5 in %s leaves no fee: %s', (amount, tokenAddress, expected) => {
  expect(leavesNoFee(amount, { balance: '0.5', tokenAddress }, '21000000000000')).toBe(expected);
});
