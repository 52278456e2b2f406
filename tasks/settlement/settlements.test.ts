/*
 * Checks that payouts are summed per asset and that the newest one fills the date and amount.
 */
import { expect, it } from 'vitest';
import { summarizePayouts } from './settlements';

it('sums what was settled, token by token', () => {
  const entry = (id: string, delta: string, asset: string, bizType = 'payout') => ({
    ...{ id, delta, asset, bizType },
    title: '',
    createdAt: `2026-03-0${id}T12:00:00Z`,
  });
  // The locked 7 is left out, so USDT gives 10 + 2.5 = 12.5.
  const entries = [
    entry('9', '-7', 'USDT', 'payout_lock'),
    entry('8', '-10', 'USDT'),
    entry('7', '-2.5', 'USDT'),
    entry('6', '-300', 'VORNA'),
  ];
  expect(summarizePayouts(entries)).toEqual({
    lastDate: '03-08',
    lastAmount: '10 USDT',
    total: '12.5 USDT\n300 VORNA',
  });
});
