import type { Room } from '@/chat/room.types';
import { whenOpened } from '@/foundation/navigation/whenOpened';
import { liveScreens } from './screens';

export const live: Room = {
  screens: liveScreens,
  tabs: { LiveTab: whenOpened(async () => (await import('./LiveStack')).LiveStack) },
};
