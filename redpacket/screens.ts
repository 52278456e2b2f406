import type { Screens } from '@/foundation/navigation/routes';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';

/** The pages of this room, by their routes. */
export const redpacketScreens = {
  ChatRedPacketTokenPicker: lazyScreen(
    async () =>
      (await import('./sending/ChatRedPacketTokenPickerScreen')).ChatRedPacketTokenPickerScreen,
  ),
  RedpacketDetail: lazyScreen(
    async () => (await import('./details/RedpacketDetailScreen')).RedpacketDetailScreen,
  ),
  RedpacketHistory: lazyScreen(
    async () => (await import('./history/RedpacketHistoryScreen')).RedpacketHistoryScreen,
  ),
} satisfies Screens;
