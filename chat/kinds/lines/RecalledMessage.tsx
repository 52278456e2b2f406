import { StyleSheet, Text, View } from 'react-native';
import { writeAgain } from '@/chat/composer/composers';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Tappable } from '@/foundation/ui/Tappable';
import { TYPES } from '@/platform/im/constants';
import type { MessageModel } from '@/platform/im/models';
import { ChatLine } from './ChatLine';

/** Stands for a message that was taken back. */
export function RecalledMessage({ message }: { message: MessageModel }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const revoker = message.revoker?.trim();
  if (revoker && revoker !== message.from.trim()) {
    return <ChatLine>{t('chat.revokedByAdmin')}</ChatLine>;
  }
  const isMine = message.flow === 'out';
  const who = isMine ? t('Chat.YOU') : message.nick || message.from;
  const line = <ChatLine>{who + t('Chat.REVOKED_MESSAGE')}</ChatLine>;
  // The service forgets the words; this phone has them until the chat is read anew.
  const isKnown = message.type === TYPES.MSG_TEXT && message.payload.text !== '';
  if (!isMine || !isKnown) return line;
  return (
    <View style={styles.row}>
      {line}
      <Tappable onPress={() => writeAgain(message)} style={styles.again}>
        <Text style={[styles.word, { color: v9.brandDeep }]}>{t('Chat.RE_EDIT')}</Text>
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  again: { height: 44, justifyContent: 'center', paddingHorizontal: 8 },
  word: { fontSize: 12, lineHeight: 16, fontWeight: '600' },
});
