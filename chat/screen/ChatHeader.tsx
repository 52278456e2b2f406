/*
 * Draws a chat's header from the chat context alone: back button, picture, name and, for a group,
 * the number of members and a button for its settings. It takes no props, so it has to be mounted
 * below ChatProvider. Until a conversation is there, it shows an empty name and no picture.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useChatContext } from '@/chat/core/ChatContext';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/Avatar';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { TYPES } from '@/platform/im/constants';

/** Who this chat is with, the way back, and the way to its settings. */
export function ChatHeader() {
  const { currentConversation, navigateBack, navigateToChatSetting } = useChatContext();
  const t = useTexts();
  const { colors, v9 } = useAppTheme().theme;
  // Added as padding to the header itself, so its background also fills the strip at the upper
  // edge and the row starts below it.
  const { top } = useAppSafeAreaInsets();
  // False as well while no conversation is open, so the settings button stays away until a group
  // is known.
  const isGroup = currentConversation?.type === TYPES.CONV_GROUP;
  // Zero stands for a profile that is missing or has no count, and the line under the name is left
  // out then.
  const memberCount = currentConversation?.groupProfile?.memberCount ?? 0;
  const name = currentConversation?.getShowName() ?? '';
  // The avatar wants the bare user id: "C2Canna" becomes "anna", and the anchor in the pattern
  // leaves a later "C2C" alone. Outside groups an empty view as wide as the button takes its
  // place, so the title keeps the same width in both cases.
  return (
    <View
      style={[
        styles.header,
        { paddingTop: top, backgroundColor: colors.bgCanvas, borderBottomColor: v9.divider },
      ]}
    >
      <View style={styles.row}>
        <Tappable aria-label={t('common.back')} onPress={navigateBack} style={styles.end}>
          <Icon name="chevron-back" color={colors.textPrimary} />
        </Tappable>
        {currentConversation && (
          <SystemImAvatar
            userId={isGroup ? undefined : currentConversation.conversationID.replace(/^C2C/, '')}
            uri={currentConversation.getAvatar()}
            name={name}
            size={34}
          />
        )}
        <View style={styles.titles}>
          <Text
            role="heading"
            numberOfLines={1}
            style={[styles.title, { color: colors.textPrimary }]}
          >
            {name}
          </Text>
          {isGroup && memberCount > 0 && (
            <Text style={[styles.count, { color: v9.textSub }]}>
              {t('groupSetting.memberCount', { count: memberCount })}
            </Text>
          )}
        </View>
        {isGroup ? (
          <Tappable
            aria-label={t('ChatSetting.GROUP_DETAILS')}
            onPress={navigateToChatSetting}
            style={styles.end}
          >
            <Icon name="ellipsis-horizontal" color={colors.textPrimary} />
          </Tappable>
        ) : (
          <View style={styles.end} />
        )}
      </View>
    </View>
  );
}

/**
 * The row's 56 don't include the upper inset, which is added per device. Name and count need 22 +
 * 15 = 37 of them, so both lines fit.
 */
const styles = StyleSheet.create({
  header: { borderBottomWidth: StyleSheet.hairlineWidth },
  row: { height: 56, flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 4 },
  end: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  titles: { flex: 1 },
  title: { fontSize: 17, lineHeight: 22, fontWeight: '600' },
  count: { fontSize: 12, lineHeight: 15 },
});
