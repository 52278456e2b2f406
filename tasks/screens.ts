import type { Screens } from '@/foundation/navigation/routes';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';

/** The pages of this room, by their routes. */
export const taskScreens = {
  TaskCenter: lazyScreen(async () => (await import('./home/TaskCenterScreen')).TaskCenterScreen),
  TaskOpenChest: lazyScreen(
    async () => (await import('./chest/TaskOpenChestScreen')).TaskOpenChestScreen,
  ),
  TaskInvite: lazyScreen(async () => (await import('./invites/TaskInviteScreen')).TaskInviteScreen),
  TaskRewards: lazyScreen(
    async () => (await import('./rewards/TaskRewardsScreen')).TaskRewardsScreen,
  ),
  TaskRewardsLedger: lazyScreen(
    async () => (await import('./rewards/TaskRewardsLedgerScreen')).TaskRewardsLedgerScreen,
  ),
  TaskSettlement: lazyScreen(
    async () => (await import('./settlement/TaskSettlementScreen')).TaskSettlementScreen,
  ),
  TaskLottery: lazyScreen(
    async () => (await import('./lottery/TaskLotteryScreen')).TaskLotteryScreen,
  ),
} satisfies Screens;
