import type { Room } from '@/chat/room.types';
import { whenOpened } from '@/foundation/navigation/whenOpened';
import { openPendingReplay, takeReplayLink } from './replays/replayLinks';
import { liveScreens } from './screens';

export const live: Room = {
  screens: liveScreens,
  links: [takeReplayLink],
  whileSignedIn: [() => void openPendingReplay()],
  tabs: { LiveTab: whenOpened(async () => (await import('./LiveStack')).LiveStack) },
};
