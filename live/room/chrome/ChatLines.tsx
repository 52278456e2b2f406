import { StyleSheet, Text, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { liveColors } from '@/live/liveColors';
import type { LiveChat } from '@/live/room/chat';

const SHOWN = 6;

/** The latest chat lines, the newest at the bottom. */
export function ChatLines({ chat }: { chat: LiveChat }) {
  const t = useTexts();
  const items = useStore(chat.items);
  return (
    <View aria-live="polite" pointerEvents="none" style={styles.lines}>
      {items.slice(-SHOWN).map(({ id, nick, text, isAnchor }) => (
        <Text
          key={id}
          numberOfLines={3}
          maxFontSizeMultiplier={1.3}
          style={[styles.line, isAnchor && styles.host]}
        >
          {t(isAnchor ? 'live.chat.hostLine' : 'live.chat.viewerLine', { nick, text })}
        </Text>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  lines: {
    width: '66%',
    alignSelf: 'stretch',
    alignItems: 'flex-start',
    justifyContent: 'flex-end',
    gap: 4,
    // The oldest lines are cut off where the keyboard leaves little room.
    overflow: 'hidden',
  },
  line: {
    flexShrink: 0,
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 12,
    overflow: 'hidden',
    backgroundColor: liveColors.shade,
    color: liveColors.text,
    ...typography.base,
  },
  host: { backgroundColor: liveColors.hostLine },
});
