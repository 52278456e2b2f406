/*
 * Draws one row of the conversation list from the engine's conversation object, inside a swipe row
 * whose right side holds the conversation's actions. A tap on the row goes to onPress, while
 * onMore is handed on to those actions. Language, day and mute choices come from stores, so a
 * change in one of them can redraw the row without a new conversation. The row keeps no state of
 * its own.
 */
import { StyleSheet, Text, View } from 'react-native';
import { formatConversationListTime } from '@/chat/core/timeFormat';
import { formatConversationLastMessagePreview } from '@/chat/kinds/preview';
import { isConversationMuted, muteChoices } from '@/chat/list/conversationMute';
import { ConversationSwipeRow } from '@/chat/list/ConversationSwipeRow';
import { unreadBadge } from '@/chat/list/listItems';
import { rowStyles } from '@/chat/list/rowStyles';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { today } from '@/foundation/time/present';
import { Badge } from '@/foundation/ui/Badge';
import { Icon } from '@/foundation/ui/Icon';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { TYPES } from '@/platform/im/constants';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { ConversationActions, CONVERSATION_ACTIONS_WIDTH } from './ConversationActions';

interface ConversationPreviewProps {
  conversation: ChatConversation;
  onPress(): void;
  /** Asks for the actions that have no place in the row. */
  onMore(): void;
}

/** A conversation as a row: who, the last message, and at the right its time, the unread ones or that it is muted. */
export function ConversationPreview({ conversation, onPress, onMore }: ConversationPreviewProps) {
  const t = useTexts();
  const locale = useStore(language);
  // Handed to the time formatter together with the locale, so the text at the right follows the
  // current day and not the day of the first drawing.
  const day = useStore(today);
  const { v9 } = useAppTheme().theme;
  // The type is also the prefix of the id: with type "C2C", slice(type.length) makes "anna" of
  // "C2Canna" for the avatar. A group passes no user id.
  const { conversationID, type, lastMessage, isPinned } = conversation;
  // The selector ignores the store's value. Subscribing to muteChoices makes the check run again
  // when a choice changes, and the answer comes from isConversationMuted, which gets this one
  // conversation as its list.
  const isMuted = useStore(muteChoices, () => isConversationMuted(conversationID, [conversation]));
  const isGroup = type === TYPES.CONV_GROUP;
  const name = conversation.getShowName();
  // An empty string means that there is nothing to put before the preview, which is how it stays
  // for a chat that is no group.
  const mention = isGroup ? conversation.getGroupAtInfo() : '';
  // Drawn when it isn't empty and the chat isn't muted; the crossed-out bell takes its place
  // otherwise.
  const badge = unreadBadge(conversation);
  const rawText = conversation.getLastMessage('text');
  return (
    <ConversationSwipeRow
      id={conversationID}
      rightContentWidth={CONVERSATION_ACTIONS_WIDTH}
      rightContent={() => <ConversationActions conversation={conversation} onMore={onMore} />}
    >
      <Tappable
        feedback="highlight"
        onPress={onPress}
        style={[rowStyles.row, { backgroundColor: isPinned ? v9.pinRow : v9.bgCard }]}
      >
        <SystemImAvatar
          userId={isGroup ? undefined : conversationID.slice(type.length)}
          uri={conversation.getAvatar()}
          name={name}
          size={50}
        />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={[rowStyles.name, { color: v9.textTitle }]}>
            {name}
          </Text>
          <Text numberOfLines={1} style={[styles.about, { color: v9.textSub }]}>
            {mention !== '' && <Text style={{ color: v9.dangerText }}>{`${mention} `}</Text>}
            {formatConversationLastMessagePreview({ rawText, lastMessage }, t)}
          </Text>
        </View>
        <View style={styles.status}>
          {isMuted ? (
            <Icon name="notifications-off-outline" size={15} color={v9.textSub} />
          ) : (
            badge !== '' && <Badge value={badge} />
          )}
          <Text style={[rowStyles.time, { color: v9.textSub }]}>
            {lastMessage && formatConversationListTime(lastMessage.lastTime * 1000, locale, day)}
          </Text>
        </View>
      </Tappable>
    </ConversationSwipeRow>
  );
}

/**
 * The texts take the room that the status column leaves, so long names are cut at one line. In
 * about, flex: undefined must come after the spread to undo a flex from rowStyles: in this column
 * it would act on the height.
 */
const styles = StyleSheet.create({
  texts: { flex: 1, gap: 4 },
  about: { ...rowStyles.about, flex: undefined },
  status: { alignItems: 'flex-end', gap: 4, paddingRight: 14 },
});
