import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { shadow, typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { DrawnList } from './listController';
import { getMessageRenderKey } from './presentation';

type OpenedAt = NonNullable<DrawnList<ChatMessage>['openedAt']>;

interface ToNewestProps {
  messages: readonly ChatMessage[];
  openedAt: OpenedAt | undefined;
  onPress(): void;
}

/** Of a chat that was opened further up: what was unread then and what has come since, as far as it is below. */
function unseenBelow(messages: readonly ChatMessage[], { key, unread }: OpenedAt): number {
  const at = messages.findIndex((message) => getMessageRenderKey(message) === key);
  const below = messages.slice(at + 1).filter(({ flow }) => flow === 'in');
  const since = below.filter(({ sequence = 0 }) => sequence > unread.upTo);
  return Math.min(below.length, unread.count + since.length);
}

/** The way back to the newest message, and how many nobody has seen, or have come since the user went up. */
export function ToNewest({ messages, openedAt, onPress }: ToNewestProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  // What is on its way stays below those that come meanwhile.
  const [seenUpTo] = useState(() => messages.findLast(({ status }) => status === 'success')?.ID);
  const seen = messages.findLastIndex(({ ID }) => ID === seenUpTo);
  const since = seen < 0 ? 0 : messages.slice(seen + 1).filter(({ flow }) => flow === 'in').length;
  const unseen = openedAt ? unseenBelow(messages, openedAt) : since;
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
