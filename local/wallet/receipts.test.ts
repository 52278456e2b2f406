/*
 * Floods one recipient from 100 payers and checks the cap holds while others still get through.
 */
import { expect, it } from 'vitest';
import { createReceiptRateLimit } from './receipts';

it('many wallets that pay all day keep nobody from hearing of somebody else’s money', () => {
  const isNews = createReceiptRateLimit();
  const told = Array.from({ length: 100 }, (_, wallet) =>
    Array.from({ length: 100 }, () => isNews('maya', `wallet ${wallet}`)),
  );
  // Three firsts for each payer plus maya's shared 600 make 900.
  expect(told.flat().filter(Boolean).length).toBeLessThan(1000);
  expect(isNews('maya', 'leo')).toBe(true);
  expect(isNews('nora', 'wallet 7')).toBe(true);
});
