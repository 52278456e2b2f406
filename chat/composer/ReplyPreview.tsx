import { StyleSheet, Text, View } from 'react-native';
import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { useLoadedMessage } from '@/chat/kinds/bubble/quotedMessage';
import { getVornaMessageLocateId, pendingLocateMessage } from '@/chat/messages/locateMessage';
import { useTexts } from '@/foundation/i18n/texts';
import { senderNameOf } from '@/foundation/people/shownNick';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import type { ChatMessage } from '@/platform/im/models/messageModels';

interface ReplyPreviewProps {
  message: ChatMessage;
  onCancel(): void;
}

/** The message that is being answered: a tap shows it in the list. */
export function ReplyPreview({ message, onCancel }: ReplyPreviewProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { conversationID, sequence, time } = message;
  const isRevoked = useLoadedMessage(message.ID)?.isRevoked;
  const summary = isRevoked ? t('Chat.QUOTED_MESSAGE_REVOKED') : wordsOfMessage(message, t);
  const show = () =>
    pendingLocateMessage.set({
      conversationID,
      messageID: getVornaMessageLocateId(message),
      sequence,
      time,
    });
  return (
    <View style={[styles.row, { borderBottomColor: v9.dividerSoft }]}>
      <Tappable onPress={show} style={styles.text}>
        <Text numberOfLines={1} style={[styles.line, { color: v9.textSub }]}>
          {`${senderNameOf(message, t)}: ${summary}`}
        </Text>
      </Tappable>
      <Tappable aria-label={t('composer.cancelReply')} onPress={onCancel} style={styles.cancel}>
        <Icon name="close" size={18} color={v9.textSub} />
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  // Lower than a finger; the buttons reach over the row's edge.
  row: { height: 32, flexDirection: 'row', alignItems: 'center', borderBottomWidth: 1 },
  text: { flex: 1, minWidth: 0, height: 44, justifyContent: 'center', paddingLeft: 14 },
  line: { ...typography.small },
  cancel: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
