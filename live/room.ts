import { cardFinder } from '@/chat/kinds/cards/cardKind';
import type { Room } from '@/chat/room.types';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';
import { liveCard } from './cards/liveCard';
import { replayCard } from './cards/replayCard';
import { endRunningLives } from './liveRoomRegistry';
import { openPendingReplay, takeReplayLink } from './replays/replayLinks';
import { liveScreens } from './screens';

export const live: Room = {
  screens: liveScreens,
  cards: { live: cardFinder(liveCard), replay: cardFinder(replayCard) },
  links: [takeReplayLink],
  whileSignedIn: [() => void openPendingReplay()],
  atSignOut: { lives: async () => endRunningLives },
  tabs: { LiveTab: lazyScreen(async () => (await import('./LiveStack')).LiveStack, 'tab') },
};
