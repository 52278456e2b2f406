import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import { PointsCoin } from '@/foundation/ui/PointsCoin';

const FLIGHT_MS = 900;
const COUNT = 9;
const COINS = Array.from({ length: COUNT }, (_, at) => ({
  x: (at - (COUNT - 1) / 2) * 26,
  height: 90 + 34 * ((at * 5) % 3),
  size: 18 + 4 * (at % 3),
  turns: at % 2 ? 1 : -1,
}));
type Coin = (typeof COINS)[number];

/** A handful of coins, thrown up once from the middle of where it stands. */
export function CoinBurst() {
  const flight = useSharedValue(0);
  useEffect(() => {
    flight.set(withTiming(1, { duration: FLIGHT_MS, easing: Easing.linear }));
  }, [flight]);
  return (
    <View aria-hidden pointerEvents="none" style={styles.place}>
      {COINS.map((coin) => (
        <Flying key={coin.x} {...coin} flight={flight} />
      ))}
    </View>
  );
}

function Flying({ x, height, size, turns, flight }: Coin & { flight: SharedValue<number> }) {
  const place = useAnimatedStyle(() => {
    const way = flight.get();
    return {
      opacity: way === 0 ? 0 : Math.min(1, 4 * (1 - way)),
      transform: [
        { translateX: x * way },
        // Up and down again.
        { translateY: -4 * height * way * (1 - way) },
        { rotate: `${turns * 200 * way}deg` },
      ],
    };
  });
  return (
    <Animated.View style={[styles.coin, place]}>
      <PointsCoin size={size} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  coin: { position: 'absolute' },
});
