import type { GroupAnnouncement } from '@/foundation/api/groups';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models';
import { keyValue } from '@/platform/storage/keyValue';
import { parseJsonRecord } from './customPayload';
import { businessIdOf } from './interactionNotice';

/** The card in the chat that tells everybody of a new or cleared announcement. */
export function isGroupAnnouncementCard(message: IMMessage): boolean {
  const card =
    message.type === TYPES.MSG_CUSTOM ? parseJsonRecord(message.payload.data) : undefined;
  return card !== undefined && businessIdOf(card) === 'vorna_group_announcement';
}

const readKey = (userID: string, groupID: string) =>
  `vorna_group_announcement_read:${encodeURIComponent(userID)}:${encodeURIComponent(groupID)}`;

const versionOf = (announcement: GroupAnnouncement) =>
  announcement.updatedAt || JSON.stringify(announcement);

export async function isGroupAnnouncementRead(
  userID: string,
  groupID: string,
  announcement: GroupAnnouncement,
): Promise<boolean> {
  return (await keyValue.getItem(readKey(userID, groupID))) === versionOf(announcement);
}

export function markGroupAnnouncementRead(
  userID: string,
  groupID: string,
  announcement: GroupAnnouncement,
): void {
  keyValue
    .setItem(readKey(userID, groupID), versionOf(announcement))
    .catch((error: unknown) => console.warn('[group] announcement stays unread', error));
}
