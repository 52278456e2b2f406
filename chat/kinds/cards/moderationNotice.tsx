import { StyleSheet, Text } from 'react-native';
import { readModerationNotice, type ModerationNotice } from '@/chat/notices/moderationNotice';
import {
  buildModerationNoticeText,
  moderationNoticePreviewLine,
} from '@/chat/notices/moderationText';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { useBubbleColors } from '../bubbleColors';
import type { CardKind, CardProps } from './cardKind';

function ModerationNoticeText({ card, message }: CardProps<ModerationNotice>) {
  const t = useTexts();
  const locale = useStore(language);
  const { text: color } = useBubbleColors(message);
  return <Text style={[styles.text, { color }]}>{buildModerationNoticeText(card, t, locale)}</Text>;
}

export const moderationNotice: CardKind<ModerationNotice> = {
  read: readModerationNotice,
  isFromVornaOnly: true,
  placement: 'bubble',
  Element: ModerationNoticeText,
  preview: moderationNoticePreviewLine,
};

const styles = StyleSheet.create({ text: { fontSize: 14, lineHeight: 20 } });
