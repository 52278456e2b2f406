import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, Text } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { sealColors } from '@/redpacket/rules/redpacketColors';

const TURN_MS = 700;

interface OpenButtonProps {
  label: string;
  /** Whether the user can open the red packet isn't known yet. */
  isWaiting: boolean;
  /** A share is on its way: the seal turns like a coin. */
  isOpening: boolean;
  onPress(): void;
}

/** The seal of the envelope. */
export function OpenButton({ label, isWaiting, isOpening, onPress }: OpenButtonProps) {
  const turn = useSharedValue(0);
  useEffect(() => {
    if (!isOpening) return;
    turn.set(withRepeat(withTiming(1, { duration: TURN_MS, easing: Easing.linear }), -1));
    return () => {
      cancelAnimation(turn);
      turn.set(0);
    };
  }, [isOpening, turn]);
  const turned = useAnimatedStyle(() => ({
    transform: [{ perspective: 600 }, { rotateY: `${360 * turn.get()}deg` }],
  }));
  return (
    <Animated.View style={turned}>
      <Tappable
        aria-label={label}
        aria-busy={isWaiting || isOpening}
        disabled={isWaiting || isOpening}
        onPress={onPress}
        style={styles.seal}
      >
        {isWaiting ? (
          <ActivityIndicator color={sealColors.text} />
        ) : (
          <Text numberOfLines={1} adjustsFontSizeToFit style={styles.label}>
            {label}
          </Text>
        )}
      </Tappable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  seal: {
    width: 86,
    height: 86,
    borderRadius: 43,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 8,
    backgroundColor: sealColors.ground,
    boxShadow: sealColors.shadow,
  },
  label: { color: sealColors.text, ...typography.headline, fontWeight: '700' },
});
