import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { type } from '@/foundation/theme/tokens';
import { readableAmount } from '../rules/amounts';
import { amountSize } from '@/wallet/core/assets/amountSize';
import { envelopeColors } from '../rules/redpacketColors';
import { Confetti } from './Confetti';
import type { Share } from './takeShare';

/** Until the letter is out of the envelope. */
const LETTER_MS = 220;

/** What was in it. */
export function Prize({ amount, symbol }: Share) {
  const readable = readableAmount(amount);
  const size = useSharedValue(0.4);
  const ink = useSharedValue(0);
  useEffect(() => {
    const grow = withTiming(1, { duration: 320, easing: Easing.out(Easing.back(2)) });
    size.set(withDelay(LETTER_MS, grow));
    ink.set(withDelay(LETTER_MS, withTiming(1, { duration: 120 })));
  }, [size, ink]);
  const grown = useAnimatedStyle(() => ({
    opacity: ink.get(),
    transform: [{ scale: size.get() }],
  }));
  return (
    <>
      <Confetti />
      <Animated.View style={[styles.prize, grown]}>
        <Text numberOfLines={1} style={[styles.amount, amountSize(readable, 40)]}>
          {readable}
        </Text>
        <Text style={styles.symbol}>{symbol}</Text>
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  prize: { alignItems: 'center', maxWidth: '100%' },
  amount: { color: envelopeColors.ink, fontWeight: '700' },
  symbol: { color: envelopeColors.ink, ...type.body },
});
