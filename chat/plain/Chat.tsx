/*
 * Puts a whole chat page together: provider, header, message list, composer and the layers that
 * belong to them. The properties go to ChatProvider untouched, and the parts below take no props
 * from here but read the shared context. Header, list and composer stand in one column in which
 * the list takes the space that is left.
 */
import { StyleSheet, Text, View } from 'react-native';
import { MessageActions } from '@/chat/actions/MessageActions';
import { MentionPicker } from '@/chat/composer/mentions/MentionPicker';
import { MessageInput } from '@/chat/composer/MessageInput';
import { useChatUIColors } from '@/chat/core/chatColors';
import { ChatProvider, useChatContext } from '@/chat/core/ChatContext';
import type { ChatProperties } from '@/chat/core/chatState';
import { ForwardSelector } from '@/chat/forward/ForwardSelector';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { isGroupConversation } from '@/platform/im/conversationIds';
import { MessageList } from './MessageList';

/** The open conversation with a header, its messages and the composer, for pages that bring no parts of their own. */
export function Chat(properties: ChatProperties) {
  const colors = useChatUIColors();
  // The lower inset goes to KeyboardAvoider rather than into a padding here, so that one place
  // deals with both the keyboard and the screen's edge.
  const { bottom } = useAppSafeAreaInsets();
  return (
    <ChatProvider {...properties}>
      <View style={[styles.fill, { backgroundColor: colors.surface }]}>
        <KeyboardAvoider spare={bottom}>
          <ChatHeader />
          <View style={styles.fill}>
            <MessageList />
            <MentionPicker />
          </View>
          <MessageInput />
          <MessageActions />
          <ForwardSelector />
        </KeyboardAvoider>
      </View>
    </ChatProvider>
  );
}

/**
 * The header that Chat renders. It reads the chat context, so it has to stay below ChatProvider;
 * Chat itself stands above the provider and could not call useChatContext for it.
 */
function ChatHeader() {
  const t = useTexts();
  const { colors } = useAppTheme().theme;
  // The inset becomes padding of the outer view, so the header's background reaches the top of the
  // screen while its row starts below the status bar.
  const { top } = useAppSafeAreaInsets();
  const { currentConversation, navigateBack, navigateToChatSetting } = useChatContext();
  // No conversation may be open yet. The defaults here and for the name let the header render its
  // back button all the same.
  const { conversationID: id = '' } = currentConversation ?? {};
  const name = currentConversation?.getShowName() ?? '';
  // Decides two things: a group passes no user ID to the avatar, since its ID names no person, and
  // only a group can have the details button, provided the page gave a way to get there.
  const isGroup = isGroupConversation(id);
  return (
    <View style={{ paddingTop: top, backgroundColor: colors.bgCanvas }}>
      <View style={styles.header}>
        <Tappable aria-label={t('common.back')} onPress={navigateBack} style={styles.end}>
          <Icon name="chevron-back" color={colors.textPrimary} />
        </Tappable>
        <SystemImAvatar
          userId={isGroup ? undefined : id}
          uri={currentConversation?.getAvatar()}
          name={name}
          size={34}
        />
        <Text
          role="heading"
          numberOfLines={1}
          style={[styles.title, { color: colors.textPrimary }]}
        >
          {name}
        </Text>
        {isGroup && navigateToChatSetting && (
          <Tappable
            aria-label={t('ChatSetting.GROUP_DETAILS')}
            onPress={navigateToChatSetting}
            style={styles.end}
          >
            <Icon name="ellipsis-horizontal" color={colors.textPrimary} />
          </Tappable>
        )}
      </View>
    </View>
  );
}

/**
 * The title's flex fills the row between the avatar and the right edge, so a long name is cut to
 * one line instead of pushing the details button out. The weight follows the spread typography
 * because the later value wins.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { height: 56, flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 4 },
  end: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, ...typography.title, fontWeight: '600' },
});
