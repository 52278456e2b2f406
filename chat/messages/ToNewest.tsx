import { StyleSheet, Text } from 'react-native';
import { useChatContext } from '@/chat/core/ChatContext';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { shadow, typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';

/** The way back to the newest message, and how many are unread until then. */
export function ToNewest({ onPress }: { onPress(): void }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const unseen = useChatContext((chat) => chat.currentConversation?.unreadCount ?? 0);
  return (
    <Tappable
      aria-label={
        t('messageList.toNewest') +
        (unseen > 0 ? `, ${t('messageList.newBelow', { count: unseen })}` : '')
      }
      onPress={onPress}
      style={[styles.button, { backgroundColor: v9.bgCard, borderColor: v9.divider }]}
    >
      {unseen > 0 && (
        <Text style={[styles.unseen, { color: v9.brandDeep }]}>
          {t('messageList.newBelow', { count: unseen > 99 ? '99+' : unseen })}
        </Text>
      )}
      <Icon name="chevron-down" size={20} color={v9.brandDeep} />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: 12,
    bottom: 12,
    minWidth: 44,
    height: 44,
    paddingHorizontal: 12,
    borderRadius: 22,
    borderWidth: StyleSheet.hairlineWidth,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    boxShadow: shadow.low,
  },
  unseen: { ...typography.base, fontWeight: '600' },
});
