import { infiniteQueryOptions, type InfiniteData } from '@tanstack/react-query';
import { cursorPagination } from '@/discover/posts/cursorPagination';
import {
  fetchInteractionNotifications,
  type InteractionNotification,
  type InteractionNotificationTab,
} from '@/foundation/api/social/notifications';
import type { SocialCursorPage } from '@/foundation/api/social/socialCalls';
import { queryClient } from '@/foundation/query/queryClient';

const NOTIFICATIONS_KEY = ['social', 'notices'];

export const notificationsQuery = (tab: InteractionNotificationTab) =>
  infiniteQueryOptions({
    queryKey: [...NOTIFICATIONS_KEY, tab],
    queryFn: ({ pageParam: cursor, signal }) =>
      fetchInteractionNotifications(tab, { cursor, signal }),
    ...cursorPagination,
  });

type Pages = InfiniteData<SocialCursorPage<InteractionNotification>>;

/** In every list that shows them. */
export function updateCachedNotifications(
  change: (notice: InteractionNotification) => InteractionNotification,
): void {
  queryClient.setQueriesData<Pages>({ queryKey: NOTIFICATIONS_KEY }, (data) =>
    data
      ? {
          ...data,
          pages: data.pages.map((page) => ({ ...page, items: page.items.map(change) })),
        }
      : undefined,
  );
}
