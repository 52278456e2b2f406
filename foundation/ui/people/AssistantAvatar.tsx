import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text } from 'react-native';
import { fixedColors } from '@/foundation/theme/tokens';

/** The assistant's face among people's. */
export function AssistantAvatar({ size }: { size: number }) {
  return (
    <LinearGradient
      aria-hidden
      colors={['#0067FE', '#7A5CFF']}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={[styles.disc, { width: size, height: size, borderRadius: size / 2 }]}
    >
      <Text allowFontScaling={false} style={[styles.mark, { fontSize: Math.round(size * 0.34) }]}>
        AI
      </Text>
    </LinearGradient>
  );
}

const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center' },
  mark: { color: fixedColors.white, fontWeight: '700' },
});
