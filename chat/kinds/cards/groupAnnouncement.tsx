import type { UnknownRecord } from '@/foundation/api/records';
import { useTexts } from '@/foundation/i18n/texts';
import { businessIdOf } from '../interactionNotice';
import { ChatLine } from '../lines/ChatLine';
import { noActions } from '../messageKind';
import type { CardKind, CardProps } from './cardKind';

function GroupAnnouncement({ message }: CardProps<UnknownRecord>) {
  const t = useTexts();
  return (
    <ChatLine>
      {t('groupAnnouncement.changed', { name: message.nameCard || message.nick })}
    </ChatLine>
  );
}

/** Tells everybody in the chat of a new or cleared announcement. */
export const groupAnnouncement: CardKind<UnknownRecord> = {
  read: (record) => (businessIdOf(record) === 'vorna_group_announcement' ? record : null),
  placement: 'line',
  Element: GroupAnnouncement,
  preview: (_card, t) => t('preview.system'),
  actions: noActions,
};
