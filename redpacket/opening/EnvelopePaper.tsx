import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Defs, G, LinearGradient, Path, Stop } from 'react-native-svg';
import { envelopeColors } from '../rules/redpacketColors';

/** From where the flap begins to narrow down to its point. */
const BOW = 56;
/** How far the pocket gives way for what is in it. */
const GIVES = 56;
const LID = 74;
const LETTER = 150;

const CLOUD = 'M-26 8A9 9 0 0 1 -24 -9A13 13 0 0 1 0 -14A11 11 0 0 1 20 -7A8 8 0 0 1 24 8Z';
const flapClouds = [
  { x: 48, y: 50, size: 1.1 },
  { x: 276, y: 76, size: 0.85 },
];
const pocketClouds = [
  { x: 54, y: 204, size: 1 },
  { x: 272, y: 207, size: 0.8 },
];

interface EnvelopePaperProps {
  /** How far down the flap reaches: to the middle of its seal, wherever larger words move that. */
  point: number;
  isOpen: boolean;
  /** Something comes out of it. */
  hasLetter: boolean;
}

/** The flap folds up, and the letter rises out of the pocket. */
export function EnvelopePaper({ point, isOpen, hasLetter }: EnvelopePaperProps) {
  const fold = useSharedValue(isOpen ? 1 : 0);
  const lid = useSharedValue(isOpen ? 1 : 0);
  const rise = useSharedValue(0);
  useEffect(() => {
    if (!isOpen) return;
    fold.set(withTiming(1, { duration: 220, easing: Easing.in(Easing.quad) }));
    lid.set(withDelay(220, withTiming(1, { duration: 160, easing: Easing.out(Easing.quad) })));
  }, [isOpen, fold, lid]);
  useEffect(() => {
    if (!hasLetter) return;
    rise.set(
      withDelay(120, withTiming(1, { duration: 360, easing: Easing.out(Easing.back(1.2)) })),
    );
  }, [hasLetter, rise]);

  const flap = useAnimatedStyle(() => ({
    opacity: fold.get() < 1 ? 1 : 0,
    transform: [{ perspective: 900 }, { rotateX: `${90 * fold.get()}deg` }],
  }));
  const back = useAnimatedStyle(() => ({ transform: [{ scaleY: lid.get() }] }));
  const pocket = useAnimatedStyle(() => ({ transform: [{ translateY: GIVES * fold.get() }] }));
  const letter = useAnimatedStyle(() => ({
    transform: [{ translateY: interpolate(rise.get(), [0, 1], [LETTER, 0]) }],
  }));
  const { gold, ground, inside } = envelopeColors;
  return (
    <View aria-hidden pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Animated.View style={[styles.lid, back]}>
        <Svg width="100%" height={LID} viewBox={`0 0 320 ${LID}`} preserveAspectRatio="none">
          <Path d={`M6 ${LID}Q24 2 160 2T314 ${LID}`} fill={inside} stroke={gold} strokeWidth={2} />
        </Svg>
      </Animated.View>
      <View style={styles.envelope}>
        <Animated.View style={[styles.letter, { top: point - BOW }, letter]}>
          <View style={styles.frame} />
        </Animated.View>
        <Animated.View style={[styles.pocket, { top: point - BOW }, pocket]}>
          <Svg width="100%" height={BOW} viewBox="0 0 320 56" preserveAspectRatio="none">
            <Path d="M0 0Q160 112 320 0V57H0Z" fill={ground} />
            <Path
              d="M0 0Q160 112 320 0"
              stroke={gold}
              strokeOpacity={0.6}
              strokeWidth={2}
              fill="none"
            />
          </Svg>
          <View style={styles.front} />
          <Svg width="100%" height={230} viewBox="0 0 320 230" style={styles.clouds}>
            <Clouds clouds={pocketClouds} />
          </Svg>
        </Animated.View>
        <Animated.View style={[styles.flap, { height: point + 10 }, flap]}>
          <Svg width="100%" height="100%" viewBox="0 0 320 256" preserveAspectRatio="none">
            <Defs>
              <LinearGradient id="flap" x2="0" y2="1">
                <Stop offset="0" stopColor={envelopeColors.flap[0]} />
                <Stop offset="1" stopColor={envelopeColors.flap[1]} />
              </LinearGradient>
            </Defs>
            <Path d="M0 0H320V198Q160 310 0 198Z" fill={inside} fillOpacity={0.35} />
            <Path d="M0 0H320V190Q160 302 0 190Z" fill="url(#flap)" />
            <Path d="M0 190Q160 302 320 190" stroke={gold} strokeWidth={2.5} fill="none" />
            <Clouds clouds={flapClouds} />
          </Svg>
        </Animated.View>
      </View>
    </View>
  );
}

/** Embossed, as on paper for a feast. */
const Clouds = ({ clouds }: { clouds: typeof flapClouds }) =>
  clouds.map(({ x, y, size }) => (
    <G key={y} transform={`translate(${x} ${y}) scale(${size})`}>
      <Path
        d={CLOUD}
        stroke={envelopeColors.gold}
        strokeOpacity={0.26}
        strokeWidth={2.5}
        fill="none"
      />
    </G>
  ));

const styles = StyleSheet.create({
  lid: {
    position: 'absolute',
    // Its foot stands behind the round corners.
    top: 20 - LID,
    left: 0,
    right: 0,
    height: LID,
    transformOrigin: 'bottom',
  },
  envelope: {
    ...StyleSheet.absoluteFill,
    borderRadius: 24,
    overflow: 'hidden',
    backgroundColor: envelopeColors.inside,
  },
  letter: {
    position: 'absolute',
    left: 28,
    right: 28,
    height: LETTER,
    padding: 6,
    borderRadius: 12,
    backgroundColor: envelopeColors.letter,
  },
  frame: { flex: 1, borderWidth: 1, borderRadius: 8, borderColor: envelopeColors.gold },
  // Reaches below the envelope's end before it gives way, so that none of it is missing later.
  pocket: { position: 'absolute', bottom: 0, left: 0, right: 0 },
  front: { flex: 1, marginTop: -1, backgroundColor: envelopeColors.ground },
  clouds: { position: 'absolute', top: 0 },
  flap: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    transformOrigin: 'top',
  },
});
