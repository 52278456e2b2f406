import { Image } from 'expo-image';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import hub from '@/assets/task-center/wheel-hub.svg';
import wheel from '@/assets/task-center/wheel.svg';

export const SPIN_MS = 1800;
const TURNS = 4;

/** Turns once more with each draw, and comes to rest with the coin under its hand. */
export function Wheel({ draws }: { draws: number }) {
  const turn = useSharedValue(0);
  useEffect(() => {
    const easing = Easing.bezier(0.3, 0.1, 0.15, 1);
    if (draws > 0) turn.set(withTiming(TURNS * draws, { duration: SPIN_MS, easing }));
  }, [draws, turn]);
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${360 * turn.get()}deg` }] }));
  return (
    <View aria-hidden style={styles.place}>
      <Animated.View style={[StyleSheet.absoluteFill, turned]}>
        <Image source={wheel} style={styles.picture} />
      </Animated.View>
      <Image source={hub} style={styles.picture} />
    </View>
  );
}

const styles = StyleSheet.create({
  place: { width: '84%', maxWidth: 340, aspectRatio: 1 },
  picture: { width: '100%', height: '100%' },
});
