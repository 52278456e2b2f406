/*
 * Decides whether a group's announcement still has to be shown, and remembers on the device that
 * it was opened. The hook joins two queries, the group's settings and the version last read from
 * account storage, and compares versions rather than contents. Marking as read writes the same
 * version to the query cache and to storage, and both sides must use the same key and versionOf to
 * meet.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { groupSettingsQuery, type GroupAnnouncement } from '@/foundation/api/groups';
import { queryClient } from '@/foundation/query/queryClient';
import { accountRecord, anyText } from '@/foundation/storage/storedRecord';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { businessIdOf, cardRecordOf } from '@/platform/im/customPayload';

/** The card in the chat that tells everybody of a new or cleared announcement. */
export const isGroupAnnouncementCard = (message: IMMessage): boolean =>
  message.type === TYPES.MSG_CUSTOM &&
  businessIdOf(cardRecordOf(message)) === 'vorna_group_announcement';

const lastRead = accountRecord('vorna_group_announcement_read', anyText);
/**
 * Both IDs are encoded so that the colon between them stays the only one: "a:b" becomes "a%3Ab",
 * and no two pairs share a record.
 */
const lastReadIn = (userID: string, groupID: string) =>
  lastRead(`${encodeURIComponent(userID)}:${encodeURIComponent(groupID)}`);

/**
 * Without a time of change the whole announcement serves as its version, so an edited text still
 * counts as new.
 */
const versionOf = (announcement: GroupAnnouncement) =>
  announcement.updatedAt || JSON.stringify(announcement);

/** The announcement of a group that the user has opened last on this device. */
const lastReadQuery = (userID: string, groupID: string) =>
  queryOptions({
    queryKey: ['group', groupID, 'lastReadAnnouncement', userID],
    // React Query takes no undefined as a result, so a missing record is turned into a string.
    // That leaves undefined to mean "not loaded yet", which the hook relies on.
    queryFn: async () => (await lastReadIn(userID, groupID).read()) ?? '',
    staleTime: Infinity,
  });

/** The group's announcement, until the user has opened it. */
export function useUnreadAnnouncement(groupID: string, userID: string): string | undefined {
  const settings = useQuery({ ...groupSettingsQuery(groupID), refetchOnMount: 'always' });
  const lastRead = useQuery(lastReadQuery(userID, groupID));
  const announcement = settings.data?.announcement;
  // Waits for the stored version too; otherwise an announcement that was read long ago would flash
  // up until storage answers.
  if (!announcement || lastRead.data === undefined) return undefined;
  return lastRead.data === versionOf(announcement) ? undefined : announcement.content;
}

/**
 * Pass the announcement that was really shown: if a newer one has arrived meanwhile, its version
 * differs and it stays unread.
 */
export function markGroupAnnouncementRead(
  userID: string,
  groupID: string,
  announcement: GroupAnnouncement,
): void {
  const version = versionOf(announcement);
  // The cache comes first so that mounted hooks hide the announcement at once. The query never
  // goes stale by itself, so the write to storage alone would not reach them.
  queryClient.setQueryData(lastReadQuery(userID, groupID).queryKey, version);
  // A failed write is only logged: the cache keeps the announcement read for now, but it can come
  // back after a restart.
  lastReadIn(userID, groupID)
    .write(version)
    .catch((error: unknown) => console.warn('[group] announcement stays unread', error));
}
