import type { Room } from '@/chat/room.types';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';
import { keepFollows } from './people/knownPeople';
import { ReportLayer } from './people/ReportLayer';
import { CommentSheet } from './posts/CommentSheet';
import { PostOptions } from './posts/PostOptions';
import { PostReward } from './publishing/PostReward';
import { PublishBanner } from './publishing/PublishBanner';
import { discoverScreens } from './screens';

export const discover: Room = {
  screens: discoverScreens,
  tabs: {
    DiscoverTab: lazyScreen(
      async () => (await import('./home/DiscoverHomeScreen')).DiscoverHomeScreen,
      'tab',
    ),
  },
  whileSignedIn: [keepFollows],
  layers: [PostOptions, CommentSheet, ReportLayer, PublishBanner, PostReward],
};
