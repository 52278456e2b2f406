import type { Screens } from '@/foundation/navigation/routes';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';

/** The pages of this room, by their routes. */
export const liveScreens = {
  LiveKitLive: lazyScreen(async () => (await import('./LiveKitLiveScreen')).LiveKitLiveScreen),
  ReplayPlayback: lazyScreen(
    async () => (await import('./replays/ReplayPlaybackScreen')).ReplayPlaybackScreen,
  ),
  ReplayManage: lazyScreen(
    async () => (await import('./replays/ReplayManageScreen')).ReplayManageScreen,
  ),
} satisfies Screens;
