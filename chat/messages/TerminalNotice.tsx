import { StyleSheet, Text, View } from 'react-native';
import { useGroupEnding } from '@/chat/notices/groupEndings';
import { chatSendGuardNotice } from '@/chat/sending/sendGuardNotice';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';

/** Below the last message of a group that has ended: why no more will come. */
export function TerminalNotice({ conversationID }: { conversationID: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const hasLeft = useStore(
    chatSendGuardNotice,
    (notice) => notice?.reason === 'not-in-group' && notice.conversationID === conversationID,
  );
  const ending = useGroupEnding(conversationID);
  // Removed members read the reason in the composer's place.
  const key =
    ending === 'dissolved'
      ? 'chat.groupDissolved'
      : hasLeft && !ending
        ? 'messageList.leftGroup'
        : undefined;
  return (
    <View style={styles.end}>
      {key && <Text style={[styles.notice, { color: v9.textSub }]}>{t(key)}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  end: { minHeight: 8 },
  notice: { ...typography.caption, textAlign: 'center', paddingBottom: 16 },
});
