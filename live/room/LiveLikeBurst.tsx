import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import { typography } from '@/foundation/theme/tokens';
import { liveColors } from '@/live/liveColors';

const FLIGHT_MS = 1400;
/** A newer one takes the place of the eldest. */
const MOST = 13;
/** Of a crowd's hearts, no more set out than can rise to the end. */
const PAUSE_MS = FLIGHT_MS / MOST;

interface Heart {
  progress: SharedValue<number>;
  x: SharedValue<number>;
}

interface LiveLikeBurstProps {
  /** Calls `listener` for every heart. Returns a function that stops it. */
  onHeart(listener: () => void): () => void;
}

/** Hearts that rise for likes. They are animated without rendering anything again, however many come. */
export function LiveLikeBurst({ onHeart }: LiveLikeBurstProps) {
  const hearts = useRef<(Heart | undefined)[]>([]);
  useEffect(() => {
    let next = 0;
    let last = -Infinity;
    return onHeart(() => {
      const now = performance.now();
      if (now - last < PAUSE_MS) return;
      last = now;
      const heart = hearts.current[next];
      next = (next + 1) % MOST;
      if (!heart) return;
      heart.x.set(8 + Math.random() * 36);
      heart.progress.set(0);
      heart.progress.set(withTiming(1, { duration: FLIGHT_MS, easing: Easing.linear }));
    });
  }, [onHeart]);
  return (
    <View aria-hidden pointerEvents="none" style={styles.area}>
      {Array.from({ length: MOST }, (_, index) => (
        <HeartView
          key={index}
          register={(heart) => {
            hearts.current[index] = heart;
          }}
        />
      ))}
    </View>
  );
}

function HeartView({ register }: { register(heart: Heart | undefined): void }) {
  const progress = useSharedValue(1);
  const x = useSharedValue(0);
  useEffect(() => {
    register({ progress, x });
    return () => register(undefined);
  });
  const flight = useAnimatedStyle(() => {
    const at = progress.get();
    return {
      right: x.get(),
      opacity: interpolate(at, [0, 0.2, 1], [0, 1, 0]),
      transform: [
        { translateY: -120 * at },
        { scale: interpolate(at, [0, 0.3, 1], [0.6, 1.1, 0.9]) },
      ],
    };
  });
  return <Animated.Text style={[styles.heart, flight]}>♥</Animated.Text>;
}

const styles = StyleSheet.create({
  area: { position: 'absolute', right: 12, bottom: 120, width: 64, height: 160 },
  heart: {
    position: 'absolute',
    bottom: 0,
    color: liveColors.heart,
    fontSize: typography.display.fontSize,
    fontWeight: '700',
  },
});
