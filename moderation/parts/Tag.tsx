import { StyleSheet, Text, View } from 'react-native';
import { typography } from '@/foundation/theme/tokens';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { appealColors, type Tone } from './appealPalette';

export function Tag({ tone, text }: { tone: Tone; text: string }) {
  const { ground, words } = appealColors[tone];
  return (
    <View style={[styles.tag, { backgroundColor: ground }]}>
      <Text {...SNUG_TEXT} style={[styles.text, { color: words }]}>
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tag: { borderRadius: 6, paddingHorizontal: 8, paddingVertical: 3, flexShrink: 0 },
  text: { ...typography.caption, fontWeight: '600' },
});
