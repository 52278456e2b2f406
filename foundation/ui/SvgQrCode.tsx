import { encodeQR } from 'qr';
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { fixedColors, lightColors } from '@/foundation/theme/tokens';
import { DrawnPicture } from '@/platform/media/DrawnPicture';

interface SvgQrCodeProps {
  value: string;
  size: number;
  /** A picture in the middle. */
  logoUri?: string;
  foreground?: string;
  background?: string;
}

/** Dark modules reach half a pixel into their neighbours, so that no light seams show. */
const OVERLAP = 0.5;

/** A code that stays readable with a picture on it. Dark on light in every theme, as cameras like it. */
export function SvgQrCode(props: SvgQrCodeProps) {
  const {
    value,
    size,
    logoUri,
    foreground = lightColors.textPrimary,
    background = fixedColors.white,
  } = props;
  const modules = useMemo(() => {
    const framed = encodeQR(value || ' ', 'raw', { ecc: 'high', border: 1 });
    const matrix = framed.slice(1, -1).map((row) => row.slice(1, -1));
    const cell = size / matrix.length;
    const side = (cell + OVERLAP).toFixed(3);
    return matrix
      .flatMap((row, y) =>
        row.map((isDark, x) =>
          isDark
            ? `M${(x * cell).toFixed(3)} ${(y * cell).toFixed(3)}h${side}v${side}h-${side}z`
            : '',
        ),
      )
      .join('');
  }, [value, size]);
  const logo = Math.max(36, 0.2 * size);
  return (
    <View style={[styles.frame, { width: size, height: size, backgroundColor: background }]}>
      <Svg width={size} height={size}>
        <Rect width={size} height={size} fill={background} />
        <Path d={modules} fill={foreground} />
      </Svg>
      {logoUri ? (
        <View style={styles.centre}>
          <View style={[styles.pad, { backgroundColor: background }]}>
            <DrawnPicture
              uri={logoUri}
              style={{ width: logo, height: logo, borderRadius: 0.18 * logo }}
            />
          </View>
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  centre: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  pad: { padding: 6, borderRadius: 10 },
});
