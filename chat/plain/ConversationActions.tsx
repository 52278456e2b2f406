/*
 * Offers what can be done with a conversation of the list: two buttons that a swipe uncovers and a
 * sheet with the rest. "More" only calls back, so the parent decides which conversation the sheet
 * gets and holds that state. The changes themselves are made by the shared list actions, and this
 * code picks labels and icons by the current state.
 */
import { StyleSheet, Text } from 'react-native';
import {
  confirmDeleteConversation,
  toggleConversationMute,
  toggleConversationPin,
  toggleConversationRead,
} from '@/chat/list/conversationActions';
import { isConversationMuted, muteChoices } from '@/chat/list/conversationMute';
import { hasUnread } from '@/chat/list/listItems';
import { dismissConversationSwipeActions } from '@/chat/list/swipeRows';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { PostActionSheet } from '@/foundation/ui/layers/ActionSheet';
import { Tappable } from '@/foundation/ui/Tappable';
import type { ChatConversation } from '@/platform/im/models/conversations';

const WIDTH = 68;
/**
 * How far a row has to open: two buttons of 68 make 136. A third button in ConversationActions
 * needs a change here too.
 */
export const CONVERSATION_ACTIONS_WIDTH = 2 * WIDTH;

interface ConversationActionsProps {
  conversation: ChatConversation;
  onMore(): void;
}

/** The two buttons behind a row. */
export function ConversationActions({ conversation, onMore }: ConversationActionsProps) {
  // Sets the label, the icon and the argument of the toggle together, so that the press does what
  // the button said when it was drawn.
  const isUnread = hasUnread(conversation);
  return (
    <>
      <Action label="Conversation.MORE" icon="ellipsis-horizontal" onPress={onMore} />
      <Action
        label={isUnread ? 'Conversation.MARK_READ' : 'Conversation.MARK_UNREAD'}
        icon={isUnread ? 'mail-open-outline' : 'mail-unread-outline'}
        onPress={() => void toggleConversationRead(conversation, isUnread)}
      />
    </>
  );
}

/**
 * One button behind a row; it fills the row's height and has a fixed width.
 */
function Action(props: { label: PlainTextKey; icon: IconName; onPress(): void }) {
  const { label, icon, onPress } = props;
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  // Closes the swiped row first, so that it isn't left open under the sheet or after the change.
  const press = () => {
    dismissConversationSwipeActions();
    onPress();
  };
  return (
    <Tappable onPress={press} style={[styles.action, { backgroundColor: v9.brandSoft }]}>
      <Icon name={icon} size={20} color={v9.brandDeep} />
      <Text style={[styles.label, { color: v9.brandDeep }]}>{t(label)}</Text>
    </Tappable>
  );
}

interface ConversationActionsModelProps {
  /** Closed without one. */
  conversation: ChatConversation | undefined;
  /**
   * The parent has to clear the conversation here, since the sheet's visibility follows from it
   * alone.
   */
  onClose(): void;
}

/** The other actions, at the lower edge. */
export function ConversationActionsModel({ conversation, onClose }: ConversationActionsModelProps) {
  const t = useTexts();
  // The selector ignores the store's value and asks isConversationMuted instead. Subscribing to
  // muteChoices is still needed, as it has the answer worked out anew when a choice changes.
  const isMuted = useStore(
    muteChoices,
    () => conversation && isConversationMuted(conversation.conversationID, [conversation]),
  );
  // Builds one entry of the sheet. The text key doubles as its key, so the entries need different
  // labels.
  const action = (key: PlainTextKey, icon: IconName, run: (of: ChatConversation) => unknown) => ({
    key,
    icon,
    label: t(key),
    // Does nothing without a conversation, as the entries are built while the sheet is closed too.
    // The result is dropped, so each action has to deal with its own failures.
    onPress: () => void (conversation && run(conversation)),
  });
  // Stays mounted with visible set to false instead of being left out, so that the sheet itself
  // handles its closing.
  return (
    <PostActionSheet
      visible={conversation !== undefined}
      cancelLabel={t('Common.CANCEL')}
      onClose={onClose}
      actions={[
        action(
          conversation?.isPinned ? 'Conversation.UNPIN_CHAT' : 'Conversation.PIN_CHAT',
          'pin-outline',
          toggleConversationPin,
        ),
        action(
          isMuted ? 'Conversation.UNMUTE_CHAT' : 'Conversation.MUTE_CHAT',
          isMuted ? 'notifications-outline' : 'notifications-off-outline',
          toggleConversationMute,
        ),
        {
          ...action('Conversation.DELETE_CHAT', 'trash-outline', confirmDeleteConversation),
          destructive: true,
        },
      ]}
    />
  );
}

/**
 * The width must stay the constant from which CONVERSATION_ACTIONS_WIDTH is derived, or the
 * buttons no longer match the opened space.
 */
const styles = StyleSheet.create({
  action: { width: WIDTH, alignItems: 'center', justifyContent: 'center', gap: 4 },
  label: { ...typography.caption, textAlign: 'center' },
});
