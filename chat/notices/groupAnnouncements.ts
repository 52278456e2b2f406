import type { GroupAnnouncement } from '@/foundation/api/groups';
import { accountRecord, anyText } from '@/foundation/storage/storedRecord';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models';
import { businessIdOf, parseJsonRecord } from '@/chat/kinds/customPayload';

/** The card in the chat that tells everybody of a new or cleared announcement. */
export function isGroupAnnouncementCard(message: IMMessage): boolean {
  const card =
    message.type === TYPES.MSG_CUSTOM ? parseJsonRecord(message.payload.data) : undefined;
  return card !== undefined && businessIdOf(card) === 'vorna_group_announcement';
}

const lastRead = accountRecord('vorna_group_announcement_read', anyText);
const lastReadIn = (userID: string, groupID: string) =>
  lastRead(`${encodeURIComponent(userID)}:${encodeURIComponent(groupID)}`);

const versionOf = (announcement: GroupAnnouncement) =>
  announcement.updatedAt || JSON.stringify(announcement);

export async function isGroupAnnouncementRead(
  userID: string,
  groupID: string,
  announcement: GroupAnnouncement,
): Promise<boolean> {
  return (await lastReadIn(userID, groupID).read()) === versionOf(announcement);
}

export function markGroupAnnouncementRead(
  userID: string,
  groupID: string,
  announcement: GroupAnnouncement,
): void {
  lastReadIn(userID, groupID)
    .write(versionOf(announcement))
    .catch((error: unknown) => console.warn('[group] announcement stays unread', error));
}
