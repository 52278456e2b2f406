import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import mark from '@/assets/brand/vorna-mark.svg';
import dollar from '@/assets/logos/usdt.svg';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { PointsCoin } from '@/foundation/ui/PointsCoin';

interface AssetIconProps {
  /** Empty for points. */
  asset: string;
  size?: number;
}

/** The icon of a reward. Its asset is named by our own service, so no other token can pass for it. */
export function AssetIcon({ asset, size = 36 }: AssetIconProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const circle = { width: size, height: size, borderRadius: size / 2 };
  if (!asset) return <PointsCoin size={size} />;
  if (asset === 'USDT') return <Image aria-hidden source={dollar} style={circle} />;
  if (asset === 'VORNA') {
    return (
      <View style={[circle, styles.middle, { backgroundColor: theme.v9.brandSoft }]}>
        <Image aria-hidden source={mark} contentFit="contain" style={styles.own} />
      </View>
    );
  }
  return (
    <View style={[circle, styles.middle, { backgroundColor: theme.v9.brandSoft }]}>
      <Text style={common.btnTonalText}>{asset.slice(0, 1)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  own: { width: '58%', height: '58%' },
  middle: { alignItems: 'center', justifyContent: 'center' },
});
