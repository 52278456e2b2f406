import type { Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';

/** The pages of this room, by their routes. */
export const liveScreens = {
  LiveKitLive: whenOpened(async () => (await import('./LiveKitLiveScreen')).LiveKitLiveScreen),
  ReplayPlayback: whenOpened(
    async () => (await import('./replays/ReplayPlaybackScreen')).ReplayPlaybackScreen,
  ),
  ReplayManage: whenOpened(
    async () => (await import('./replays/ReplayManageScreen')).ReplayManageScreen,
  ),
} satisfies Screens;
