import { infiniteQueryOptions, type InfiniteData } from '@tanstack/react-query';
import { cursorPages } from '@/discover/posts/cursorPages';
import {
  fetchInteractionNotifications,
  type InteractionNotification,
  type InteractionNotificationTab,
} from '@/foundation/api/social/notifications';
import type { SocialCursorPage } from '@/foundation/api/social/socialCalls';
import { queryClient } from '@/foundation/query/queryClient';

const NOTICES = ['social', 'notices'];

export const noticesQuery = (tab: InteractionNotificationTab) =>
  infiniteQueryOptions({
    queryKey: [...NOTICES, tab],
    queryFn: ({ pageParam: cursor, signal }) =>
      fetchInteractionNotifications(tab, { cursor, signal }),
    ...cursorPages,
  });

type Pages = InfiniteData<SocialCursorPage<InteractionNotification>>;

/** In every list that shows them. */
export function changeNotices(
  change: (notice: InteractionNotification) => InteractionNotification,
): void {
  queryClient.setQueriesData<Pages>({ queryKey: NOTICES }, (data) =>
    data
      ? {
          ...data,
          pages: data.pages.map((page) => ({ ...page, items: page.items.map(change) })),
        }
      : undefined,
  );
}
