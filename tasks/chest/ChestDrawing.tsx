/*
 * Stacks three pictures of the same size: the light at the back, then the body, then the lid. One
 * shared value from 0 (closed) to 1 (open) drives both the tilt of the lid and the opacity of the
 * light, so the two stay in step.
 */
import { Image } from 'expo-image';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import body from '@/assets/task-center/chest-body.svg';
import lid from '@/assets/task-center/chest-lid.svg';
import light from '@/assets/task-center/chest-light.svg';

/**
 * The drawing's proportions, from which the height follows: a width of 92 gives 92 × 164 / 184 =
 * 82.
 */
const [WIDTH, HEIGHT] = [184, 164];
const OPENS_MS = 260;
/**
 * Degrees; negative turns anticlockwise, which lifts the right end of the lid.
 */
const TILT = -18;

interface ChestDrawingProps {
  width?: number;
  isOpen?: boolean;
}

/** The lid opens around its left end, above shining coins. */
export function ChestDrawing({ width = WIDTH, isOpen = false }: ChestDrawingProps) {
  // Begins at the final position, so a chest that is open when it mounts does not play its
  // opening; later changes of `isOpen` do.
  const opened = useSharedValue(isOpen ? 1 : 0);
  useEffect(() => {
    opened.set(withTiming(isOpen ? 1 : 0, { duration: OPENS_MS }));
  }, [isOpen, opened]);
  // The pivot is set by `styles.lid`, near the left edge at half height. Without it the lid would
  // turn around its middle.
  const lidPlace = useAnimatedStyle(() => ({
    transform: [{ rotate: `${TILT * opened.get()}deg` }],
  }));
  const shine = useAnimatedStyle(() => ({ opacity: opened.get() }));
  return (
    <View aria-hidden style={{ width, height: (width * HEIGHT) / WIDTH }}>
      <Animated.View style={[styles.layer, shine]}>
        <Image source={light} style={styles.picture} />
      </Animated.View>
      <Image source={body} style={[styles.layer, styles.picture]} />
      <Animated.View style={[styles.layer, styles.lid, lidPlace]}>
        <Image source={lid} style={styles.picture} />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: StyleSheet.absoluteFill,
  picture: { width: '100%', height: '100%' },
  lid: { transformOrigin: ['6%', '50%', 0] },
});
