/*
 * Works out the texts and states of the settlement page from ledger entries and balances. Amounts
 * stay decimal strings while they are summed and are rounded for display at the end.
 */
import type {
  TaskCenterLedgerEntry,
  TaskCenterRewardBalance,
} from '@/foundation/api/taskCenter/points';
import { addDecimals } from '@/tasks/parts/addDecimals';
import { formatBalance, isPositiveAmount, absoluteAmount } from '@/tasks/parts/amounts';
import { timeZone } from '@/foundation/time/present';
import { formatTaskCenterDateTime } from '@/tasks/parts/times';

/**
 * Stands in a tile that has no payout to tell of.
 */
const NOTHING = '--';
const DIGITS = 4;
/** In units of the token. */
const MIN_PAYOUT = 5;

const formatAssetAmount = (amount: string, asset: string) =>
  `${formatBalance(amount, DIGITS)} ${asset}`;

export const isPayoutSuccess = ({ bizType }: TaskCenterLedgerEntry): boolean =>
  bizType === 'payout';

/** The totals of the payouts for the three tiles. The entries come with the newest first. */
export function summarizePayouts(entries: readonly TaskCenterLedgerEntry[], zone = timeZone.get()) {
  const payouts = entries.filter(isPayoutSuccess);
  const [last] = payouts;
  // A Map keeps the order of insertion, so the asset paid most recently comes first in the total.
  const totals = new Map<string, string>();
  for (const { asset, delta } of payouts) {
    totals.set(asset, addDecimals(totals.get(asset) ?? '0', absoluteAmount(delta)));
  }
  // The slice keeps month and day: '2026-03-08' gives '03-08'.
  return {
    lastDate: last
      ? formatTaskCenterDateTime(last.createdAt, zone).slice(5, 10) || NOTHING
      : NOTHING,
    lastAmount: last ? formatAssetAmount(absoluteAmount(last.delta), last.asset) : NOTHING,
    total:
      [...totals].map(([asset, amount]) => formatAssetAmount(amount, asset)).join('\n') || NOTHING,
  };
}

/**
 * An asset with nothing available but something locked still belongs in the list.
 */
export const isProgressAsset = ({ available, locked }: TaskCenterRewardBalance): boolean =>
  isPositiveAmount(available) || isPositiveAmount(locked);

export function settlementStatus({
  payoutBlocked,
  available,
}: TaskCenterRewardBalance): 'blocked' | 'ready' | 'accumulating' {
  // Comes before the amount, so a blocked balance of 100 is not called ready.
  if (payoutBlocked) return 'blocked';
  // The limit itself counts: '5' is ready, '4.99' still accumulates.
  return Number.parseFloat(available) >= MIN_PAYOUT ? 'ready' : 'accumulating';
}
