import { StyleSheet, Text, View } from 'react-native';
import { GROUP_ENDINGS } from '@/chat/notices/groupEndings';
import { chatSendGuardNotice, type ChatSendBlockReason } from '@/chat/sending/sendGuardNotice';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type TextKey } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { StoreName } from '@/platform/im/constants';

const TEXTS: Partial<Record<ChatSendBlockReason, TextKey>> = {
  'not-in-group': 'messageList.leftGroup',
  'group-dissolved': 'chat.groupDissolved',
};

/** Below the last message: why there will be no more of them. */
export function TerminalNotice({ conversationID }: { conversationID: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const reason = useStore(chatSendGuardNotice, (notice) =>
    notice?.conversationID === conversationID ? notice.reason : undefined,
  );
  const open = useEngineData(StoreName.CONV, 'currentConversation');
  const ending = open?.conversationID === conversationID ? open.ending : undefined;
  const key = ending ? GROUP_ENDINGS[ending] : reason && TEXTS[reason];
  return (
    <View style={styles.end}>
      {key && (
        <Text style={[styles.notice, { color: v9.textSub }]}>
          {t(key as 'chat.groupDissolved')}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  end: { minHeight: 8 },
  notice: { ...typography.caption, textAlign: 'center', paddingBottom: 16 },
});
