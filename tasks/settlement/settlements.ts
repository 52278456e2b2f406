import type {
  TaskCenterLedgerEntry,
  TaskCenterRewardBalance,
} from '@/foundation/api/taskCenter/points';
import { addDecimals } from '@/tasks/parts/addDecimals';
import { groupedAmount, isMoreThanNothing, sizeOf } from '@/tasks/parts/amounts';
import { formatTaskCenterDateTime } from '@/tasks/parts/times';

const NOTHING = '--';
const DIGITS = 4;
/** In units of the token. */
const PAID_FROM = 5;

const inWords = (amount: string, asset: string) => `${groupedAmount(amount, DIGITS)} ${asset}`;

export const isPayout = ({ bizType }: TaskCenterLedgerEntry): boolean => bizType === 'payout';

/** What has gone to the wallet, as the three tiles show it; the newest comes first. */
export function settledFacts(entries: readonly TaskCenterLedgerEntry[]) {
  const payouts = entries.filter(isPayout);
  const [last] = payouts;
  const totals = new Map<string, string>();
  for (const { asset, delta } of payouts) {
    totals.set(asset, addDecimals(totals.get(asset) ?? '0', sizeOf(delta)));
  }
  return {
    lastDate: last ? formatTaskCenterDateTime(last.createdAt).slice(5, 10) || NOTHING : NOTHING,
    lastAmount: last ? inWords(sizeOf(last.delta), last.asset) : NOTHING,
    total: [...totals].map(([asset, amount]) => inWords(amount, asset)).join('\n') || NOTHING,
  };
}

export const isPending = ({ available, locked }: TaskCenterRewardBalance): boolean =>
  isMoreThanNothing(available) || isMoreThanNothing(locked);

export function settlementStatus({
  payoutBlocked,
  available,
}: TaskCenterRewardBalance): 'blocked' | 'ready' | 'accumulating' {
  if (payoutBlocked) return 'blocked';
  return Number.parseFloat(available) >= PAID_FROM ? 'ready' : 'accumulating';
}
