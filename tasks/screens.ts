import type { Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';

/** The pages of this room, by their routes. */
export const taskScreens = {
  TaskCenter: whenOpened(async () => (await import('./home/TaskCenterScreen')).TaskCenterScreen),
  TaskOpenChest: whenOpened(
    async () => (await import('./chest/TaskOpenChestScreen')).TaskOpenChestScreen,
  ),
  TaskInvite: whenOpened(async () => (await import('./invites/TaskInviteScreen')).TaskInviteScreen),
  TaskRewards: whenOpened(
    async () => (await import('./rewards/TaskRewardsScreen')).TaskRewardsScreen,
  ),
  TaskRewardsLedger: whenOpened(
    async () => (await import('./rewards/TaskRewardsLedgerScreen')).TaskRewardsLedgerScreen,
  ),
  TaskSettlement: whenOpened(
    async () => (await import('./settlement/TaskSettlementScreen')).TaskSettlementScreen,
  ),
  TaskLottery: whenOpened(
    async () => (await import('./lottery/TaskLotteryScreen')).TaskLotteryScreen,
  ),
} satisfies Screens;
