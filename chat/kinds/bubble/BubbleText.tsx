import { StyleSheet, Text } from 'react-native';
import { typography } from '@/foundation/theme/tokens';
import type { IMMessage } from '@/platform/im/models/messages';
import { useBubbleColors } from './bubbleColors';

/** Enough lines for any real text, but not for endless line breaks. */
const MOST_LINES = 80;

/** A short text in a bubble, for messages that have no element of their own. */
export function BubbleText({ message, children }: { message: IMMessage; children: string }) {
  const { text: color } = useBubbleColors(message);
  return (
    <Text numberOfLines={MOST_LINES} style={[styles.text, { color }]}>
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({ text: { ...typography.large } });
