import {
  parseModerationNoticePayload,
  type ModerationNoticePayload,
} from '@/chat/notices/moderationNotice';
import {
  buildModerationNoticeText,
  moderationNoticePreviewLine,
} from '@/chat/notices/moderationText';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import type { CardKind, CardProps } from './cardKind';
import { NoticeText } from './NoticeText';

function ModerationNoticeText({ card, message }: CardProps<ModerationNoticePayload>) {
  const t = useTexts();
  const locale = useStore(language);
  return <NoticeText message={message} text={buildModerationNoticeText(card, t, locale)} />;
}

export const moderationNotice: CardKind<ModerationNoticePayload> = {
  read: parseModerationNoticePayload,
  isFromVornaOnly: true,
  placement: 'bubble',
  Element: ModerationNoticeText,
  preview: moderationNoticePreviewLine,
};
