import { StyleSheet, Text } from 'react-native';
import { typography } from '@/foundation/theme/tokens';
import type { IMMessage } from '@/platform/im/models/messages';
import { useBubbleColors } from '@/chat/kinds/bubble/bubbleColors';

/** A notice from Vorna: a title on its own line, if there is one, and plain text. */
export function NoticeText({ message, text }: { message: IMMessage; text: string }) {
  const { text: color } = useBubbleColors(message);
  const end = text.indexOf('\n');
  return (
    <Text style={[styles.text, { color }]}>
      {end > 0 && <Text style={styles.title}>{text.slice(0, end)}</Text>}
      {text.slice(Math.max(0, end))}
    </Text>
  );
}

const styles = StyleSheet.create({
  text: { ...typography.base },
  title: { fontWeight: '600' },
});
