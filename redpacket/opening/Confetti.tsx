import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import { confettiColors } from '@/redpacket/rules/redpacketColors';

const FLIGHT_MS = 1000;

/** Thrown in all directions, some further than others. */
const COUNT = 28;
const PIECES = Array.from({ length: COUNT }, (_, at) => {
  const angle = (at * 2 * Math.PI) / COUNT;
  const reach = 70 + 30 * (at % 3);
  const color = confettiColors[at % confettiColors.length];
  return {
    x: reach * Math.cos(angle),
    y: reach * Math.sin(angle) - 30,
    turns: 1 + (at % 4),
    color,
  };
});
type Piece = (typeof PIECES)[number];

/** A handful of it, once, from the middle of where it stands. */
export function Confetti() {
  const flight = useSharedValue(0);
  useEffect(() => {
    flight.set(withTiming(1, { duration: FLIGHT_MS, easing: Easing.out(Easing.cubic) }));
  }, [flight]);
  return (
    <View aria-hidden pointerEvents="none" style={styles.place}>
      {PIECES.map((piece, at) => (
        <Flake key={at} {...piece} flight={flight} />
      ))}
    </View>
  );
}

function Flake({ x, y, turns, color, flight }: Piece & { flight: SharedValue<number> }) {
  const place = useAnimatedStyle(() => {
    const way = flight.get();
    return {
      opacity: Math.min(1, 3 * (1 - way)),
      transform: [
        { translateX: x * way },
        // Gravity: the pieces fall in the end.
        { translateY: y * way + 60 * way * way },
        { rotate: `${turns * 180 * way}deg` },
      ],
    };
  });
  return <Animated.View style={[styles.flake, { backgroundColor: color }, place]} />;
}

const styles = StyleSheet.create({
  place: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  flake: { position: 'absolute', width: 7, height: 10, borderRadius: 2 },
});
