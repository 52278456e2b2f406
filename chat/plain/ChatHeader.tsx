/*
 * Shows the name and avatar of the open conversation between a back button and, for groups, a
 * button to the details. It takes no props: the conversation and both ways to navigate come from
 * the chat context, so it must be rendered inside a ChatProvider.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useChatContext } from '@/chat/core/ChatContext';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { isGroupConversation } from '@/platform/im/conversationIds';

/** Who the open conversation is with, for pages that bring no header of their own. */
export function ChatHeader() {
  const t = useTexts();
  const { colors } = useAppTheme().theme;
  const { top } = useAppSafeAreaInsets();
  // navigateToChatSetting may be missing, and the details button is then left out instead of doing
  // nothing.
  const { currentConversation, navigateBack, navigateToChatSetting } = useChatContext();
  // The ID falls back to a string because isGroupConversation is called on every render, also
  // before a conversation is there.
  const { conversationID: id = '' } = currentConversation ?? {};
  // The name is asked of the conversation on each render, so it is as fresh as the last change of
  // the context.
  const name = currentConversation?.getShowName() ?? '';
  // For a single person the conversation's ID is handed to SystemImAvatar as the user ID; a group
  // hands over none and relies on its picture and name.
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
 * Both buttons measure 44 by 44 around a smaller icon to be easy to hit, and fit the row's height
 * of 56.
 */
const styles = StyleSheet.create({
  header: { height: 56, flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 4 },
  end: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, ...typography.title, fontWeight: '600' },
});
