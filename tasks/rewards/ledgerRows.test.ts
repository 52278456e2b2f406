/*
 * Checks which rows each tab of the ledger shows, in what order, and how their amounts read.
 */
import { expect, it } from 'vitest';
import { t } from '@/foundation/i18n/texts';
import { buildLedgerRows, type LedgerTab } from './ledgerRows';

/**
 * The id doubles as the day, so higher ids are newer.
 */
const entry = (id: string, delta: string, bizType: string, asset = '') => ({
  id,
  delta,
  bizType,
  asset,
  title: '',
  createdAt: `2026-03-0${id}T12:00:00Z`,
});
const ledgers = {
  points: [entry('1', '10', 'checkin'), entry('3', '-1000', 'exchange')],
  tokens: [entry('4', '1000', 'exchange', 'VORNA'), entry('5', '-12.3456789', 'payout', 'USDT')],
  orders: [
    { id: '3', pointsSpent: '1000', tokenAmount: '1', asset: 'VORNA', createdAt: '2026-03-03' },
  ],
};
// The order with tokenAmount '1' reads +1.00 and shows under "redeem" alone; '-12.3456789' is cut
// to six decimals.
it.each<[LedgerTab, string[]]>([
  ['all', ['-12.345678 USDT', '+1,000 VORNA', '-1,000 pts', '+10 pts']],
  ['income', ['+1,000 VORNA', '+10 pts']],
  ['redeem', ['+1,000 VORNA', '-1,000 pts → +1.00 VORNA']],
  ['settle', ['-12.345678 USDT']],
])('under "%s" shows %j', (tab, amounts) => {
  expect(buildLedgerRows(ledgers, tab, t, 'en').map(({ amountText }) => amountText)).toEqual(
    amounts,
  );
});
