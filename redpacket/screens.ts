import type { Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';

/** The pages of this room, by their routes. */
export const redpacketScreens = {
  ChatRedPacketTokenPicker: whenOpened(
    async () => (await import('./sending/RedpacketSendScreen')).RedpacketSendScreen,
  ),
  RedpacketDetail: whenOpened(
    async () => (await import('./details/RedpacketDetailScreen')).RedpacketDetailScreen,
  ),
  RedpacketHistory: whenOpened(
    async () => (await import('./history/RedpacketHistoryScreen')).RedpacketHistoryScreen,
  ),
} satisfies Screens;
