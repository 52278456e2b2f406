/*
 * Draws the tile of a wallet brand from vector paths or letters, with no image files. The measures
 * of the tile and its mark are fractions of one size, so it scales as a whole.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { fixedColors } from '@/foundation/theme/tokens';

/**
 * The type below is derived from this list. A brand added here alone would get an empty black
 * tile, since each mark has its own branch in the icon.
 */
export const WALLET_BRANDS = ['binance', 'okx', 'tokenpocket'] as const;
export type WalletPickerChoice = (typeof WALLET_BRANDS)[number];

interface WalletBrandIconProps {
  brand: WalletPickerChoice;
  size?: number;
}

/** The tile by which people recognise a wallet app. */
export function WalletBrandIcon({ brand, size = 40 }: WalletBrandIconProps) {
  // At the default size of 40 the corner radius is 12, the OKX mark is 28 wide and the letters are
  // 18 high, rounded from 17.6.
  const tile = {
    width: size,
    height: size,
    borderRadius: Math.round(size * 0.3),
    backgroundColor: brand === 'tokenpocket' ? '#2980FE' : fixedColors.black,
  };
  // Hidden from screen readers, so the name of the wallet has to stand in a text beside it.
  return (
    <View style={[styles.tile, tile]} accessibilityElementsHidden importantForAccessibility="no">
      {brand === 'okx' && (
        <Svg width={size * 0.7} height={(size * 0.7 * 6.8) / 24} viewBox="0 0 24 6.8">
          <Path
            fill={fixedColors.white}
            d="M0 0h6.8v6.8H0zM2.3 2.3v2.2h2.2V2.3zM8.6 0h2.3v2.3H8.6zM8.6 2.3h2.3v4.5H8.6zM10.9 2.3h2.2v2.2h-2.2zM13.1 0h2.3v2.3h-2.3zM13.1 4.5h2.3v2.3h-2.3zM17.2 0h2.3v2.3h-2.3zM21.7 0H24v2.3h-2.3zM19.5 2.3h2.2v2.2h-2.2zM17.2 4.5h2.3v2.3h-2.3zM21.7 4.5H24v2.3h-2.3z"
            fillRule="evenodd"
          />
        </Svg>
      )}
      {brand === 'binance' && (
        <Svg width={size * 0.58} height={size * 0.58} viewBox="0 0 24 24">
          <Path
            fill="#F0B90B"
            d="M12 0l6.9 6.9-2.5 2.5L12 5 7.6 9.4 5.1 6.9zM2.5 9.5L5 12l-2.5 2.5L0 12zM12 9.5l2.5 2.5-2.5 2.5L9.5 12zM21.5 9.5L24 12l-2.5 2.5L19 12zM7.6 14.6L12 19l4.4-4.4 2.5 2.5L12 24l-6.9-6.9z"
          />
        </Svg>
      )}
      {brand === 'tokenpocket' && (
        <Text
          allowFontScaling={false}
          style={[styles.letters, { fontSize: Math.round(size * 0.44) }]}
        >
          TP
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  tile: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  letters: { color: fixedColors.white, fontWeight: '800', letterSpacing: -0.5 },
});
