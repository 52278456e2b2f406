import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, Text } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withTiming,
  ZoomOut,
} from 'react-native-reanimated';
import { type } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { sealColors } from '../rules/redpacketColors';

export const TURN_MS = 640;

interface OpenButtonProps {
  label: string;
  /** It isn't known yet whether there is something in it. */
  isWaiting: boolean;
  /** A share is on its way: the seal turns like a coin. */
  isOpening: boolean;
  onPress(): void;
}

/** The seal of the envelope. */
export function OpenButton({ label, isWaiting, isOpening, onPress }: OpenButtonProps) {
  const turn = useSharedValue(0);
  const isStill = useReducedMotion();
  useEffect(() => {
    if (!isOpening) return;
    turn.set(withRepeat(withTiming(1, { duration: TURN_MS, easing: Easing.linear }), -1));
    return () => {
      cancelAnimation(turn);
      turn.set(0);
    };
  }, [isOpening, turn]);
  const turned = useAnimatedStyle(() => ({
    // Both sides bear the same word: the far one never shows it mirrored.
    transform: [{ perspective: 600 }, { rotateY: `${((360 * turn.get() + 90) % 180) - 90}deg` }],
  }));
  return (
    <Animated.View exiting={ZoomOut.duration(160)}>
      {' '}
      <Animated.View style={[styles.coin, turned]}>
        <Tappable
          aria-label={label}
          aria-busy={isWaiting || isOpening}
          disabled={isWaiting || isOpening}
          onPress={onPress}
          style={styles.seal}
        >
          <LinearGradient colors={sealColors.ground} style={styles.gold} />
          {isWaiting || (isOpening && isStill) ? (
            <ActivityIndicator color={sealColors.text} />
          ) : (
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit
              style={[styles.label, label.length === 1 && styles.sign]}
            >
              {label}
            </Text>
          )}
        </Tappable>
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  coin: {
    borderRadius: 43,
    backgroundColor: sealColors.shade,
    boxShadow: '0 6px 16px rgba(60, 8, 0, 0.4)',
  },
  seal: {
    width: 86,
    height: 86,
    borderRadius: 43,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 8,
  },
  gold: {
    ...StyleSheet.absoluteFill,
    borderRadius: 43,
    borderWidth: 3,
    borderColor: sealColors.rim,
  },
  // 开 fills it as one word does.
  sign: { fontSize: 36, lineHeight: 44 },
  label: { color: sealColors.text, ...type.headline, fontWeight: '700' },
});
