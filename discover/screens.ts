import type { Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';

/** The pages of this room, by their routes. */
export const discoverScreens = {
  DiscoverSearch: whenOpened(
    async () => (await import('./search/DiscoverSearchScreen')).DiscoverSearchScreen,
  ),
  DiscoverNotifications: whenOpened(
    async () => (await import('./notices/DiscoverNotificationsScreen')).DiscoverNotificationsScreen,
  ),
  NewsDetail: whenOpened(async () => (await import('./news/NewsPages')).NewsDetailScreen),
  ArticleDetail: whenOpened(async () => (await import('./news/NewsPages')).ArticleDetailScreen),
  DiscoverProfile: whenOpened(
    async () => (await import('./people/DiscoverProfileScreen')).DiscoverProfileScreen,
  ),
  DiscoverFollowList: whenOpened(
    async () => (await import('./people/FollowListScreen')).DiscoverFollowListScreen,
  ),
  PostDetail: whenOpened(async () => (await import('./detail/PostDetailScreen')).PostDetailScreen),
  ComposePost: whenOpened(
    async () => (await import('./compose/ComposePostScreen')).ComposePostScreen,
  ),
} satisfies Screens;
