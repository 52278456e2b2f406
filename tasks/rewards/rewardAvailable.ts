/*
 * Looks up the available amount of one asset regardless of case, '0' if absent.
 */
import type { TaskCenterRewardBalance } from '@/foundation/api/taskCenter/points';

export const rewardAvailable = (
  balances: readonly TaskCenterRewardBalance[],
  asset: string,
): string =>
  balances.find((one) => one.asset.toUpperCase() === asset.toUpperCase())?.available ?? '0';
