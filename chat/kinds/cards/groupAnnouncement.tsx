import { asRecord, type UnknownRecord } from '@/foundation/api/records';
import { useTexts } from '@/foundation/i18n/texts';
import { businessIdOf, readCustomElemString } from '@/platform/im/customPayload';
import { ChatLine } from '@/chat/kinds/lines/ChatLine';
import { noActions } from '@/chat/kinds/messageKind';
import type { CardKind, CardProps } from './cardKind';

const GROUP_ANNOUNCEMENT_BUSINESS_ID = 'vorna_group_announcement';

type GroupAnnouncementChatEvent = 'updated' | 'updatedForAll' | 'cleared';

/** Whether a card tells of a new or a cleared group announcement; null for any other card. */
function getGroupAnnouncementChatEvent(card: UnknownRecord): GroupAnnouncementChatEvent | null {
  if (businessIdOf(card) !== GROUP_ANNOUNCEMENT_BUSINESS_ID) return null;
  if (String(card.action).toLowerCase() === 'cleared') return 'cleared';
  const announcement = asRecord(card.announcement);
  const isForAll =
    announcement.mentionAll === true && readCustomElemString(announcement, 'content') !== '';
  return isForAll ? 'updatedForAll' : 'updated';
}

function GroupAnnouncementSystemMessage({ card }: CardProps<GroupAnnouncementChatEvent>) {
  const t = useTexts();
  return <ChatLine>{t(`groupAnnouncement.${card}`)}</ChatLine>;
}

/** Tells everybody in the chat of a new or cleared announcement. */
export const groupAnnouncement: CardKind<GroupAnnouncementChatEvent> = {
  read: getGroupAnnouncementChatEvent,
  placement: 'line',
  Element: GroupAnnouncementSystemMessage,
  preview: (change, t) => t(`groupAnnouncement.${change}`),
  actions: noActions,
};
