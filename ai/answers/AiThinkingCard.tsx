/*
 * Shows what the assistant is thinking above three hopping dots. Each dot runs its own endless
 * Reanimated animation, started by an effect, and moves without rendering the card again.
 */
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';

interface AiThinkingCardProps {
  thought?: string;
  /** The text while there is no thought to show. */
  fallback: string;
}

/** The assistant's latest thought, until its answer begins. */
export function AiThinkingCard({ thought, fallback }: AiThinkingCardProps) {
  const { v9 } = useAppTheme().theme;
  // A thought of spaces alone trims to '' and gives way to the fallback as well. Screen readers
  // announce changes of the text politely, while the mark and the dots are hidden from them.
  return (
    <View aria-live="polite" style={styles.card}>
      <View style={styles.line}>
        <Text aria-hidden style={[styles.mark, { color: v9.brandDeep }]}>
          ●
        </Text>
        <Text style={[styles.thought, { color: v9.textSub }]}>{thought?.trim() || fallback}</Text>
      </View>
      <View aria-hidden style={styles.dots}>
        {[0, 150, 300].map((delay) => (
          <Dot key={delay} delay={delay} color={v9.brandDeep} />
        ))}
      </View>
    </View>
  );
}

/**
 * One round takes 300 + 300 + 400 = 1000 ms for every dot, so their starts at 0, 150 and 300 ms
 * stay apart by the same time in all rounds.
 */
const RISE_MS = 300;
const REST_MS = 400;

function Dot({ delay, color }: { delay: number; color: string }) {
  const height = useSharedValue(0);
  useEffect(() => {
    const up = withTiming(1, { duration: RISE_MS });
    const down = withTiming(0, { duration: RISE_MS });
    // Going from 0 to 0 moves nothing: it is the pause between two hops.
    const rest = withTiming(0, { duration: REST_MS });
    // The delay stands around the repeat and so counts once. Inside it, a dot with 150 ms would
    // need 1150 ms a round and drift away from the first. -1 repeats without end.
    height.set(withDelay(delay, withRepeat(withSequence(up, down, rest), -1)));
  }, [height, delay]);
  // The height runs from 0 to 1: halfway the dot is 2 points up with an opacity of 0.7, at the top
  // 4 points up and opaque.
  const place = useAnimatedStyle(() => ({
    opacity: 0.4 + 0.6 * height.get(),
    transform: [{ translateY: -4 * height.get() }],
  }));
  return <Animated.View style={[styles.dot, { backgroundColor: color }, place]} />;
}

const styles = StyleSheet.create({
  card: { minWidth: 200, gap: 8 },
  line: { flexDirection: 'row', gap: 6 },
  mark: { fontSize: 10, lineHeight: 19 },
  thought: { flexShrink: 1, ...typography.base },
  dots: { flexDirection: 'row', gap: 4, paddingTop: 4 },
  dot: { width: 6, height: 6, borderRadius: 3 },
});
