/*
 * Draws the chest on its stage and animates it according to the `state` prop; the requests and the
 * timing between states belong to the parent. Floating, glowing and twinkling loop from mount on,
 * whatever the state. Shaking lasts as long as 'opening', and the change to 'opened' sets off a
 * single burst of ring, sparks and a short swelling of the chest. Each movement has its own shared
 * value running between fixed ends, from which the animated styles compute positions and opacities
 * without rendering the component again.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withSpring,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, Path, Pattern, RadialGradient, Rect, Stop } from 'react-native-svg';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { TASK_CENTER_ACCENT } from '@/tasks/parts/taskCenterAccent';
import { ChestDrawing } from './ChestDrawing';

/**
 * 'locked' dims the chest, adds a lock and hides the stars; 'opened' lifts the lid and adds a
 * tick. 'ready' and 'opening' differ just in the shaking.
 */
export type TaskChestStageState = 'locked' | 'ready' | 'opening' | 'opened';

interface TaskChestStageProps {
  state: TaskChestStageState;
  onPress(): void;
  /**
   * Blocks the press without changing the look, which follows from `state` alone.
   */
  disabled?: boolean;
}

const { gold, paleGold, sky, light, primary, ink, white } = TASK_CENTER_ACCENT;
/** The end points of the sparks, from the middle. */
const SPARKS = [
  { x: -62, y: -38, size: 7, color: gold },
  { x: 60, y: -44, size: 6, color: sky },
  { x: -78, y: 8, size: 5, color: light },
  { x: 76, y: 14, size: 7, color: paleGold },
  { x: -44, y: 52, size: 5, color: sky },
  { x: 46, y: 56, size: 6, color: gold },
  { x: 8, y: -68, size: 5, color: light },
  { x: -10, y: 68, size: 4, color: paleGold },
];
/**
 * `left` is relative to the stage's width, `top` is in points, and `scale` multiplies a size of
 * 28, so 0.55 gives about 15. `top` is also the key in the list and must differ from star to star.
 */
const STARS = [
  { left: '18%', top: 52, scale: 1, color: gold },
  { left: '80%', top: 70, scale: 0.7, color: sky },
  { left: '13%', top: 168, scale: 0.55, color: sky },
  { left: '84%', top: 182, scale: 0.45, color: gold },
] as const;

/**
 * Runs from the current value to 1 and back without end. The duration is for one way: 1700 ms
 * makes a full swing of 3.4 seconds.
 */
const toAndFro = (duration: number, easing = Easing.inOut(Easing.quad)) =>
  withRepeat(withTiming(1, { duration, easing }), -1, true);

/** The animated chest: it floats and glows, shakes while it is being opened, and bursts open. */
export function TaskChestStage({ state, onPress, disabled = false }: TaskChestStageProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const float = useSharedValue(0);
  const glow = useSharedValue(0);
  const twinkle = useSharedValue(0);
  const shake = useSharedValue(0);
  // A factor in the chest's scale, so it rests at 1, unlike the other values, which rest at 0. A
  // finger on the stage springs it to 0.96.
  const press = useSharedValue(1);
  const burst = useSharedValue(0);
  const pop = useSharedValue(0);
  // The state at the last run of the effect below, kept in a ref because changing it must not
  // cause a render.
  const before = useRef(state);

  useEffect(() => {
    float.set(toAndFro(1700, Easing.inOut(Easing.sin)));
    glow.set(toAndFro(1900));
    twinkle.set(toAndFro(900));
  }, [float, glow, twinkle]);
  useEffect(() => {
    // False on the first run, as the ref starts with the same state. A chest that was opened long
    // ago is thus shown open without bursting again on each visit.
    const isNew = before.current !== state;
    before.current = state;
    if (state === 'opening') {
      const step = { duration: 90 };
      // Swings between 1 and -1 without end, 180 ms for each pair. It stops when another animation
      // is set on the same value, which the other branch does.
      shake.set(withRepeat(withSequence(withTiming(1, step), withTiming(-1, step)), -1));
    } else {
      // Brings the chest back upright from wherever the shaking left it; at rest this changes
      // nothing.
      shake.set(withTiming(0, { duration: 90 }));
    }
    if (state !== 'opened' || !isNew) return;
    // A finished burst stays at 1, so it has to go back to 0 before it can play again.
    burst.set(0);
    burst.set(withTiming(1, { duration: 900, easing: Easing.out(Easing.quad) }));
    // Half a second in all, so the chest has settled while the ring and sparks are still on their
    // way.
    pop.set(withSequence(withTiming(1, { duration: 180 }), withTiming(0, { duration: 320 })));
  }, [state, shake, burst, pop]);

  // Adds up all movements of the chest: up to 9 points upwards, 5 to each side and 2 degrees of
  // tilt. The scales are multiplied so that they can overlap: at the top of the float and the peak
  // of the pop it is 1.02 × 1.14, about 1.16.
  const chest = useAnimatedStyle(() => ({
    transform: [
      { translateY: -9 * float.get() },
      { translateX: 5 * shake.get() },
      { rotate: `${2 * shake.get()}deg` },
      { scale: (1 + 0.02 * float.get()) * press.get() * (1 + 0.14 * pop.get()) },
    ],
  }));
  // The shadow lies outside the moving view and stays on the ground. As the chest rises, it gets
  // fainter (0.16 to 0.09) and narrower (to 90%), which makes the height believable.
  const shadow = useAnimatedStyle(() => ({
    opacity: 0.16 - 0.07 * float.get(),
    transform: [{ scaleX: 1 - 0.1 * float.get() }],
  }));
  const glowing = useAnimatedStyle(() => ({
    opacity: 0.35 + 0.5 * glow.get(),
    transform: [{ scale: 0.9 + 0.18 * glow.get() }],
  }));
  const twinkling = useAnimatedStyle(() => ({ opacity: 0.3 + 0.7 * twinkle.get() }));
  // The ring fades in during the first fifth and out over the rest. Both formulas give 0.55 at
  // 0.2, so there is no jump, and both ends give 0, so it is invisible before and after a burst.
  // If one factor changes, the other must follow.
  const ring = useAnimatedStyle(() => {
    const way = burst.get();
    return {
      opacity: way < 0.2 ? 2.75 * way : 0.6875 * (1 - way),
      transform: [{ scale: 0.7 + 0.85 * way }],
    };
  });
  // The order of the children is the order of the layers: ground, dots, ring, glow, stars, shadow,
  // chest, and the sparks on top.
  return (
    <Pressable
      role="button"
      aria-label={t('taskCenter.openChest.title')}
      disabled={disabled}
      onPress={onPress}
      onPressIn={() => press.set(withSpring(0.96, { duration: 200 }))}
      onPressOut={() => press.set(withSpring(1))}
      style={styles.stage}
    >
      <LinearGradient colors={[v9.brandSoft, v9.bgCard]} style={StyleSheet.absoluteFill} />
      <Dots color={v9.brandDeep} />
      <Animated.View style={[styles.ring, ring]} />
      <Animated.View style={[styles.glow, glowing]}>
        <Svg width="100%" height="100%" viewBox="0 0 240 240">
          <Defs>
            <RadialGradient id="glow">
              <Stop offset="0" stopColor={sky} stopOpacity="0.55" />
              <Stop offset="1" stopColor={sky} stopOpacity="0" />
            </RadialGradient>
          </Defs>
          <Circle cx="120" cy="120" r="120" fill="url(#glow)" />
        </Svg>
      </Animated.View>
      {state !== 'locked' &&
        STARS.map(({ left, top, scale, color }) => (
          <Animated.View key={top} style={[styles.star, { left, top }, twinkling]}>
            <Svg width={28 * scale} height={28 * scale} viewBox="-10 -10 20 20">
              <Path d="M0-10Q2-2 10 0Q2 2 0 10Q-2 2-10 0Q-2-2 0-10Z" fill={color} />
            </Svg>
          </Animated.View>
        ))}
      <Animated.View style={[styles.shadow, shadow]} />
      <Animated.View style={chest}>
        <View style={state === 'locked' && styles.locked}>
          <ChestDrawing isOpen={state === 'opened'} />
        </View>
        {state === 'locked' && (
          <View style={[styles.badge, styles.lock]}>
            <Icon name="lock-closed" size={18} color={ink} />
          </View>
        )}
        {state === 'opened' && (
          <View style={[styles.badge, styles.tick]}>
            <Icon name="checkmark" size={20} color={white} />
          </View>
        )}
      </Animated.View>
      {SPARKS.map((spark) => (
        <Spark key={spark.x} {...spark} burst={burst} />
      ))}
    </Pressable>
  );
}

/**
 * Fills the stage with a tile of 18 by 18 that has one small dot in its middle, so the dots need
 * no view each.
 */
function Dots({ color }: { color: string }) {
  return (
    <View aria-hidden style={[StyleSheet.absoluteFill, styles.dots]}>
      <Svg width="100%" height="100%">
        <Defs>
          <Pattern id="dots" width="18" height="18" patternUnits="userSpaceOnUse">
            <Circle cx="9" cy="9" r="1" fill={color} />
          </Pattern>
        </Defs>
        <Rect width="100%" height="100%" fill="url(#dots)" />
      </Svg>
    </View>
  );
}

/**
 * A component of its own because each spark needs its own `useAnimatedStyle`, and hooks must not
 * be called in a loop.
 */
function Spark({
  x,
  y,
  size,
  color,
  burst,
}: (typeof SPARKS)[number] & { burst: SharedValue<number> }) {
  const place = useAnimatedStyle(() => {
    const way = burst.get();
    // Quickly in, slowly out: the opacity reaches 1 at 0.15 and is 0 at both ends, which hides the
    // sparks at rest. On the way a spark travels 1.6 times its listed offset, so x = -62 ends
    // about 99 points left of the middle, at 35% of its size.
    return {
      opacity: way < 0.15 ? way / 0.15 : (1 - way) / 0.85,
      transform: [
        { translateX: 1.6 * x * way },
        { translateY: 1.6 * y * way },
        { scale: 1 - 0.65 * way },
      ],
    };
  });
  const dot = { width: size, height: size, borderRadius: size, backgroundColor: color };
  return <Animated.View pointerEvents="none" style={[styles.spark, dot, place]} />;
}

const styles = StyleSheet.create({
  stage: {
    height: 300,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  dots: { opacity: 0.14 },
  ring: {
    position: 'absolute',
    width: 132,
    height: 132,
    borderRadius: 66,
    borderWidth: 3,
    borderColor: sky,
  },
  glow: { position: 'absolute', width: 240, height: 240 },
  star: { position: 'absolute' },
  shadow: {
    position: 'absolute',
    bottom: 50,
    width: 124,
    height: 12,
    borderRadius: 62,
    backgroundColor: ink,
  },
  locked: { opacity: 0.55 },
  badge: {
    position: 'absolute',
    right: 4,
    bottom: 0,
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
  },
  lock: { backgroundColor: white },
  tick: { backgroundColor: primary },
  spark: { position: 'absolute' },
});
