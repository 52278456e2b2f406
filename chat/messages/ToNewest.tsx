import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { shadow, typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import type { ChatMessage } from '@/platform/im/models/messageModels';

interface ToNewestProps {
  messages: readonly ChatMessage[];
  onPress(): void;
}

/** The way back to the newest message, and how many have come since the user went up. */
export function ToNewest({ messages, onPress }: ToNewestProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  // What is on its way stays below those that come meanwhile.
  const [seenUpTo] = useState(() => messages.findLast(({ status }) => status === 'success')?.ID);
  const seen = messages.findLastIndex(({ ID }) => ID === seenUpTo);
  const unseen = seen < 0 ? 0 : messages.slice(seen + 1).filter(({ flow }) => flow === 'in').length;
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
