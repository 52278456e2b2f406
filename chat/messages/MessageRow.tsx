import { memo } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { formatChatMessageTime, formatConversationListTime } from '@/chat/core/timeFormat';
import { drawMessage, placementOf, pressMessage } from '@/chat/kinds/kindTable';
import { MessageContent } from '@/chat/kinds/MessageContent';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/Avatar';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { TYPES } from '@/platform/im/constants';
import type { MessageModel } from '@/platform/im/models';
import type { MessageRowData } from './messageRows';

interface MessageRowProps {
  row: MessageRowData;
  isGroup: boolean;
  onPressFailed(message: MessageModel): void;
  onPressImage(message: MessageModel): void;
}

/** One message with whatever stands around it. Drawn again only when its row has changed. */
export const MessageRow = memo(function MessageRow(props: MessageRowProps) {
  const { row, isGroup, onPressFailed, onPressImage } = props;
  const { message, showsTime, joinsPrevious, joinsNext } = row;
  const locale = useStore(language);
  const { v9 } = useAppTheme().theme;
  const time = showsTime && (
    <Text style={[styles.time, { color: v9.textSub }]}>
      {dayAndTime(message.time * 1000, locale)}
    </Text>
  );

  const placement = placementOf(message);
  if (placement === 'hidden') return null;
  if (placement === 'line') {
    return (
      <View style={styles.system}>
        {time}
        {drawMessage({ message })}
      </View>
    );
  }

  const isMine = message.flow === 'out';
  const sender = message.nameCard || message.nick;
  return (
    <View style={joinsPrevious ? styles.joined : styles.apart}>
      {time}
      <View style={[styles.row, isMine && styles.mine]}>
        {isGroup && !isMine && (
          <View style={styles.avatarPlace}>
            {!joinsNext && (
              <SystemImAvatar userId={message.from} uri={message.avatar} name={sender} size={32} />
            )}
          </View>
        )}
        <View style={[styles.column, isMine && styles.columnMine]}>
          {isGroup && !isMine && !joinsPrevious && (
            <Text numberOfLines={1} style={[styles.sender, { color: v9.textSub }]}>
              {sender}
            </Text>
          )}
          <View style={[styles.bubbleLine, isMine && styles.mine]}>
            <Pressable
              style={styles.pressed}
              onPress={() => pressMessage(message, { showPicture: onPressImage })}
            >
              <MessageContent
                message={message}
                joinsPrevious={joinsPrevious}
                joinsNext={joinsNext}
              />
            </Pressable>
            <SendState message={message} onPressFailed={onPressFailed} />
          </View>
        </View>
      </View>
    </View>
  );
});

/** Clock times alone say nothing about older days. */
function dayAndTime(time: number, locale: string): string {
  const clock = formatChatMessageTime(time, locale);
  const day = formatConversationListTime(time, locale);
  return day === clock ? clock : `${day} ${clock}`;
}

function SendState({
  message,
  onPressFailed,
}: Pick<MessageRowProps, 'onPressFailed'> & { message: MessageModel }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  if (message.flow !== 'out') return null;
  if (message.status === 'fail') {
    return (
      <Tappable
        aria-label={t('chat.sendFailRetryHint')}
        hitSlop={12}
        onPress={() => onPressFailed(message)}
      >
        <Icon name="alert-circle" size={20} color={v9.danger} />
      </Tappable>
    );
  }
  if (message.status === 'unSend') {
    return <ActivityIndicator size="small" color={v9.textSub} style={styles.sending} />;
  }
  return message.isPeerRead && message.conversationType === TYPES.CONV_C2C ? (
    <Icon name="checkmark-done" size={15} color={v9.brand} />
  ) : null;
}

const styles = StyleSheet.create({
  apart: { paddingTop: 10, paddingHorizontal: 12 },
  joined: { paddingTop: 3, paddingHorizontal: 12 },
  system: { paddingTop: 10, paddingHorizontal: 40, alignItems: 'center' },
  time: { alignSelf: 'center', fontSize: 12, marginTop: 8, marginBottom: 10 },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  mine: { flexDirection: 'row-reverse' },
  avatarPlace: { width: 32 },
  column: { flexShrink: 1, maxWidth: '78%', alignItems: 'flex-start' },
  columnMine: { alignItems: 'flex-end' },
  sender: { fontSize: 12, marginLeft: 12, marginBottom: 3 },
  bubbleLine: { maxWidth: '100%', flexDirection: 'row', alignItems: 'flex-end', gap: 6 },
  pressed: { flexShrink: 1, minWidth: 0 },
  sending: { transform: [{ scale: 0.7 }] },
});
