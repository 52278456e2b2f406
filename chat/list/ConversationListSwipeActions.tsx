import { StyleSheet, Text } from 'react-native';
import { isConversationMuted, muteChoices } from './conversationMute';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import type { ChatConversation } from '@/platform/im/models/conversations';
import {
  confirmDeleteConversation,
  toggleConversationMute,
  toggleConversationPin,
  toggleConversationRead,
} from './conversationActions';
import { hasUnread } from './listItems';
import { dismissConversationSwipeActions } from './swipeRows';
import { chatAccents } from '@/chat/core/chatColors';

const ACTION_WIDTH = 68;
export const CONVERSATION_SWIPE_ACTIONS_WIDTH = 4 * ACTION_WIDTH;

interface SwipeAction {
  label: PlainTextKey;
  icon: IconName;
  ground: 'pin' | 'mute' | 'markRead' | 'remove';
  run(): void;
}

function actionsFor(conversation: ChatConversation, isMuted: boolean): SwipeAction[] {
  const isUnread = hasUnread(conversation);
  return [
    {
      label: conversation.isPinned ? 'chatList.unpin' : 'chatList.pin',
      icon: 'pin-outline',
      ground: 'pin',
      run: () => void toggleConversationPin(conversation),
    },
    {
      label: isMuted ? 'chatList.unmute' : 'chatList.mute',
      icon: isMuted ? 'notifications-outline' : 'notifications-off-outline',
      ground: 'mute',
      run: () => void toggleConversationMute(conversation),
    },
    {
      label: isUnread ? 'chatList.markRead' : 'chatList.markUnread',
      icon: isUnread ? 'mail-open-outline' : 'mail-unread-outline',
      ground: 'markRead',
      run: () => void toggleConversationRead(conversation, isUnread),
    },
    {
      label: 'chatList.delete',
      icon: 'trash-outline',
      ground: 'remove',
      run: () => confirmDeleteConversation(conversation),
    },
  ];
}

/** The buttons behind a conversation's row: pin, mute, delete and the like. */
export function ConversationListSwipeActions({ conversation }: { conversation: ChatConversation }) {
  const t = useTexts();
  const { v9, colors } = useAppTheme().theme;
  const grounds = { ...chatAccents, pin: v9.brand, remove: v9.dangerSolid };
  const isMuted = useStore(muteChoices, () =>
    isConversationMuted(conversation.conversationID, [conversation]),
  );
  return actionsFor(conversation, isMuted).map(({ label, icon, ground, run }) => (
    <Tappable
      key={icon}
      onPress={() => {
        dismissConversationSwipeActions();
        run();
      }}
      style={[styles.action, { backgroundColor: grounds[ground] }]}
    >
      <Icon name={icon} size={20} color={colors.textOnSolidPrimary} />
      <Text
        numberOfLines={2}
        allowFontScaling={false}
        style={[styles.label, { color: colors.textOnSolidPrimary }]}
      >
        {t(label)}
      </Text>
    </Tappable>
  ));
}

const styles = StyleSheet.create({
  action: { width: ACTION_WIDTH, alignItems: 'center', justifyContent: 'center', gap: 4 },
  label: { ...typography.caption, textAlign: 'center', paddingHorizontal: 4 },
});
