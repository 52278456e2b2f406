import { StyleSheet, Text } from 'react-native';
import { typography } from '@/foundation/theme/tokens';
import type { IMMessage } from '@/platform/im/models/messages';
import { useBubbleColors } from './bubbleColors';

/** Room for all that somebody may say there, but not for as many line breaks. */
const MOST_LINES = 80;

/** A few words in a bubble, for what has no picture of its own. */
export function Words({ message, children }: { message: IMMessage; children: string }) {
  const { text: color } = useBubbleColors(message);
  return (
    <Text numberOfLines={MOST_LINES} style={[styles.text, { color }]}>
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({ text: { ...typography.large } });
