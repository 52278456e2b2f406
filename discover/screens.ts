import type { Screens } from '@/foundation/navigation/routes';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';

/** The pages of this room, by their routes. */
export const discoverScreens = {
  DiscoverSearch: lazyScreen(
    async () => (await import('./search/DiscoverSearchScreen')).DiscoverSearchScreen,
  ),
  DiscoverNotifications: lazyScreen(
    async () => (await import('./notices/DiscoverNotificationsScreen')).DiscoverNotificationsScreen,
  ),
  NewsDetail: lazyScreen(async () => (await import('./news/NewsDetailScreen')).NewsDetailScreen),
  ArticleDetail: lazyScreen(
    async () => (await import('./news/NewsDetailScreen')).ArticleDetailScreen,
  ),
  DiscoverProfile: lazyScreen(
    async () => (await import('./people/DiscoverProfileScreen')).DiscoverProfileScreen,
  ),
  DiscoverFollowList: lazyScreen(
    async () => (await import('./people/DiscoverFollowListScreen')).DiscoverFollowListScreen,
  ),
  PostDetail: lazyScreen(async () => (await import('./detail/PostDetailScreen')).PostDetailScreen),
  ComposePost: lazyScreen(
    async () => (await import('./compose/ComposePostScreen')).ComposePostScreen,
  ),
} satisfies Screens;
