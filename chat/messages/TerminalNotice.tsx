import { StyleSheet, Text, View } from 'react-native';
import { chatSendGuardNotice, type ChatSendBlockReason } from '@/chat/sending/sendGuardNotice';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type TextKey } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIChatEngine } from '@/platform/im/engine';
import type { MessageModel } from '@/platform/im/models';

const TEXTS: Partial<Record<ChatSendBlockReason, TextKey>> = {
  'not-in-group': 'messageList.leftGroup',
  'group-dissolved': 'chat.groupDissolved',
};

/** Whether the last that happened to me here is that somebody has sent me away. */
function wasRemoved(messages: readonly MessageModel[]): boolean {
  const me = TUIChatEngine.getMyUserID();
  const last = messages.findLast(
    (message) =>
      message.type === TYPES.MSG_GRP_TIP &&
      message.payload.memberList.some(({ userID }) => userID === me),
  );
  return (
    last?.type === TYPES.MSG_GRP_TIP && last.payload.operationType === TYPES.GRP_TIP_MBR_KICKED_OUT
  );
}

/** Below the last message: why there will be no more of them. */
export function TerminalNotice({ conversationID }: { conversationID: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const reason = useStore(chatSendGuardNotice, (notice) =>
    notice?.conversationID === conversationID ? notice.reason : undefined,
  );
  const messages = useEngineData(StoreName.CHAT, 'messageList');
  const hasLeft = reason === 'not-in-group';
  const key = hasLeft && wasRemoved(messages) ? 'messageList.removed' : reason && TEXTS[reason];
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
  notice: { fontSize: 12, lineHeight: 16, textAlign: 'center', paddingBottom: 16 },
});
