import * as z from 'zod/mini';
import { flag, id, maybeText, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { type PageOptions, pageQuery, pageOf, person, wholeCount } from './socialCalls';

export type InteractionNotificationTab = 'all' | 'reply' | 'like' | 'follow';
const notification = z.object({
  id,
  /** "reply", "like" or "follow"; others may come. */
  type: text,
  actor: person,
  postId: maybeText,
  bodySnippet: maybeText,
  read: flag,
  /** Whether the user follows the person who did it. */
  following: flag,
  createdAt: text,
});
export type InteractionNotification = z.infer<typeof notification>;

export const fetchInteractionNotifications = (
  tab: InteractionNotificationTab = 'all',
  { cursor, signal }: PageOptions = {},
) =>
  api.get('/api/social/notifications', {
    read: pageOf(notification),
    query: { tab, ...pageQuery(cursor) },
    signal,
    failed: 'discover.loadNoticesFailed',
  });

export const fetchUnreadNotificationCount = async (signal?: AbortSignal): Promise<number> => {
  const { count: unread } = await api.get('/api/social/notifications/unread-count', {
    read: z.object({ count: wholeCount }),
    signal,
    failed: 'failure.request',
  });
  return unread;
};

export const markNotificationsRead = (which: { all: true } | { ids: readonly string[] }) =>
  api.post('/api/social/notifications/read', which, { failed: 'failure.request' });
