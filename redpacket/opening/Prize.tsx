import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { typography } from '@/foundation/theme/tokens';
import { formatRedpacketAmount } from '@/redpacket/rules/amounts';
import { amountSize } from '@/wallet/core/assets/amountSize';
import { useRedpacketColors } from '@/redpacket/rules/redpacketColors';
import { Confetti } from './Confetti';
import type { ClaimedShare } from './claimRedpacketShare';

/** The amount that the user has won. */
export function Prize({ amount, symbol }: ClaimedShare) {
  const readable = formatRedpacketAmount(amount);
  const color = { color: useRedpacketColors().text };
  const size = useSharedValue(0.4);
  useEffect(() => {
    size.set(withSpring(1, { damping: 11, stiffness: 180 }));
  }, [size]);
  const grown = useAnimatedStyle(() => ({ transform: [{ scale: size.get() }] }));
  return (
    <>
      <Confetti />
      <Animated.View style={[styles.prize, grown]}>
        <Text numberOfLines={1} style={[styles.amount, color, amountSize(readable, 40)]}>
          {readable}
        </Text>
        <Text style={[styles.symbol, color]}>{symbol}</Text>
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  prize: { alignItems: 'center', maxWidth: '100%' },
  amount: { fontWeight: '700' },
  symbol: { ...typography.body },
});
