import { Image } from 'expo-image';
import { memo } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { parseJsonRecord, resolveCustomElementDisplayData } from '@/chat/kinds/customPayload';
import {
  buildIxNoticeText,
  businessIdOf,
  parseIxNoticeFromMessage,
} from '@/chat/kinds/interactionNotice';
import { formatChatMessageTime, formatConversationListTime } from '@/chat/core/timeFormat';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts, type Translate } from '@/foundation/i18n/texts';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import { useChatUIColors } from '@/chat/core/chatColors';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/Avatar';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { TYPES } from '@/platform/im/constants';
import type { MessageModel } from '@/platform/im/models';
import type { MessageRowData } from './messageRows';
import { pictureSize } from './pictureSize';

interface MessageRowProps {
  row: MessageRowData;
  isGroup: boolean;
  onPressFailed(message: MessageModel): void;
  onPressImage(message: MessageModel): void;
}

const isPicture = (message: MessageModel) => message.type === TYPES.MSG_IMAGE;

/** One message with whatever stands around it. Drawn again only when its row has changed. */
export const MessageRow = memo(function MessageRow(props: MessageRowProps) {
  const { row, isGroup, onPressFailed, onPressImage } = props;
  const { message, showsTime, joinsPrevious, joinsNext } = row;
  const locale = useStore(language);
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const time = showsTime && (
    <Text style={[styles.time, { color: v9.textSub }]}>
      {dayAndTime(message.time * 1000, locale)}
    </Text>
  );

  const line = systemLine(message, t);
  if (line !== undefined) {
    return (
      <View style={styles.system}>
        {time}
        <Text style={[styles.line, { color: v9.textSub }]}>{line}</Text>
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
            <Bubble
              message={message}
              joinsPrevious={joinsPrevious}
              joinsNext={joinsNext}
              onPressImage={onPressImage}
            />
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

/** What happened in the chat rather than what somebody said. */
function systemLine(message: MessageModel, t: Translate): string | undefined {
  if (message.isRevoked) {
    const isMine = message.revoker
      ? message.revoker === message.from && message.flow === 'out'
      : message.flow === 'out';
    const who = isMine ? t('Chat.YOU') : message.nameCard || message.nick;
    return who + t('Chat.REVOKED_MESSAGE');
  }
  if (message.type === TYPES.MSG_CUSTOM) {
    const card = parseJsonRecord(message.payload.data);
    const isNotice = card !== undefined && businessIdOf(card) === 'vorna_group_announcement';
    return isNotice
      ? t('groupAnnouncement.changed', { name: message.nameCard || message.nick })
      : undefined;
  }
  if (message.type === TYPES.MSG_GRP_TIP || message.type === TYPES.MSG_GRP_SYS_NOTICE) {
    return message.getMessageContent().text;
  }
  return undefined;
}

interface BubbleProps {
  message: MessageModel;
  joinsPrevious: boolean;
  joinsNext: boolean;
  onPressImage(message: MessageModel): void;
}

function Bubble({ message, joinsPrevious, joinsNext, onPressImage }: BubbleProps) {
  const colors = useChatUIColors();
  const isMine = message.flow === 'out';
  // The side of the sender loses its round corners inside a run of messages.
  const corners = isMine
    ? { borderTopRightRadius: joinsPrevious ? 6 : 18, borderBottomRightRadius: joinsNext ? 6 : 18 }
    : { borderTopLeftRadius: joinsPrevious ? 6 : 18, borderBottomLeftRadius: joinsNext ? 6 : 18 };
  if (isPicture(message)) {
    return <Picture message={message} corners={corners} onPress={() => onPressImage(message)} />;
  }
  const ground = { backgroundColor: isMine ? colors.bubbleOut : colors.bubbleIn };
  const color = isMine ? '#FFFFFF' : colors.text;
  return (
    <View style={[styles.bubble, corners, ground]}>
      <Content message={message} color={color} />
    </View>
  );
}

function Content({ message, color }: { message: MessageModel; color: string }) {
  const t = useTexts();
  switch (message.type) {
    case TYPES.MSG_TEXT:
      return (
        <Text selectable style={[styles.text, { color }]}>
          {message
            .getMessageContent()
            .text.map((piece) => (piece.name === 'text' ? piece.text : piece.emojiKey))
            .join('')}
        </Text>
      );
    case TYPES.MSG_FILE: {
      const { name, url } = message.getMessageContent();
      return (
        <Pressable
          role="link"
          style={styles.file}
          onPress={() => void safeOpenUrl(url, { webPagesOnly: true })}
        >
          <Icon name="document-outline" size={22} color={color} />
          <Text numberOfLines={2} style={[styles.text, styles.fileName, { color }]}>
            {name}
          </Text>
        </Pressable>
      );
    }
    default:
      return <Text style={[styles.text, { color }]}>{shortForm(message, t)}</Text>;
  }
}

/** Kinds whose own element is not built yet stand as a word. */
function shortForm(message: MessageModel, t: Translate): string {
  switch (message.type) {
    case TYPES.MSG_AUDIO:
      return `${t('Chat.VOICE')} ${message.getMessageContent().second}″`;
    case TYPES.MSG_VIDEO:
      return t('Chat.VIDEO');
    case TYPES.MSG_FACE:
      return t('Chat.STICKERS');
    case TYPES.MSG_MERGER:
      return t('Chat.CHAT_HISTORY');
    case TYPES.MSG_LOCATION:
      return t('Chat.LOCATION');
    case TYPES.MSG_CUSTOM: {
      const notice = parseIxNoticeFromMessage(message);
      return notice ? buildIxNoticeText(notice, t) : resolveCustomElementDisplayData(message);
    }
    default:
      return t('Chat.CUSTOM_MESSAGE');
  }
}

interface PictureProps {
  message: MessageModel;
  corners: object;
  onPress(): void;
}

function Picture({ message, corners, onPress }: PictureProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  if (message.type !== TYPES.MSG_IMAGE) return null;
  const { url, width, height } = message.getMessageContent();
  const { progress } = message;
  return (
    <Tappable
      aria-label={t('chatSearch.msgImage')}
      onPress={onPress}
      style={[styles.picture, corners, { backgroundColor: v9.bgField }, pictureSize(width, height)]}
    >
      <Image source={url} transition={120} style={StyleSheet.absoluteFill} contentFit="cover" />
      {progress !== undefined && progress < 1 && message.status === 'unSend' && (
        <View style={styles.veil}>
          <Text style={styles.percent}>{Math.round(progress * 100)}%</Text>
        </View>
      )}
    </Tappable>
  );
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
  line: { fontSize: 12, lineHeight: 17, textAlign: 'center' },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  mine: { flexDirection: 'row-reverse' },
  avatarPlace: { width: 32 },
  column: { flexShrink: 1, maxWidth: '78%', alignItems: 'flex-start' },
  columnMine: { alignItems: 'flex-end' },
  sender: { fontSize: 12, marginLeft: 12, marginBottom: 3 },
  bubbleLine: { maxWidth: '100%', flexDirection: 'row', alignItems: 'flex-end', gap: 6 },
  bubble: {
    flexShrink: 1,
    minWidth: 0,
    borderRadius: 18,
    paddingHorizontal: 14,
    paddingVertical: 9,
  },
  text: { fontSize: 16, lineHeight: 22 },
  file: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 28 },
  fileName: { flexShrink: 1 },
  picture: { borderRadius: 18, overflow: 'hidden' },
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.35)',
  },
  percent: { color: '#FFFFFF', fontSize: 14, fontWeight: '600' },
  sending: { transform: [{ scale: 0.7 }] },
});
