import type { Room } from '@/chat/room.types';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';
import { syncFollowStates } from './people/followStates';
import { ReportFlowHost } from './people/ReportFlowHost';
import { PostInteractionSheet } from './posts/PostInteractionSheet';
import { PostOptionsSheet } from './posts/PostOptionsSheet';
import { PostRewardModalHost } from './publishing/PostRewardModalHost';
import { PostPublishToastHost } from './publishing/PostPublishToastHost';
import { discoverScreens } from './screens';

export const discover: Room = {
  screens: discoverScreens,
  tabs: {
    DiscoverTab: lazyScreen(
      async () => (await import('./home/DiscoverHomeScreen')).DiscoverHomeScreen,
      'tab',
    ),
  },
  whileSignedIn: [syncFollowStates],
  layers: [
    PostOptionsSheet,
    PostInteractionSheet,
    ReportFlowHost,
    PostPublishToastHost,
    PostRewardModalHost,
  ],
};
