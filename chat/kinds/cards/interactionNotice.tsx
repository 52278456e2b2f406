import { useTexts } from '@/foundation/i18n/texts';
import {
  buildIxNoticeText,
  parseIxNoticePayload,
  type IxNoticePayload,
} from '@/chat/notices/interactionNotice';
import type { CardKind, CardProps } from './cardKind';
import { NoticeText } from './NoticeText';

function InteractionNotice({ card, message }: CardProps<IxNoticePayload>) {
  const t = useTexts();
  return <NoticeText message={message} text={buildIxNoticeText(card, t)} />;
}

export const interactionNotice: CardKind<IxNoticePayload> = {
  read: parseIxNoticePayload,
  isFromVornaOnly: true,
  placement: 'bubble',
  Element: InteractionNotice,
  preview: buildIxNoticeText,
};
