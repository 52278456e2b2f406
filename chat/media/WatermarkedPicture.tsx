import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { fixedColors } from '@/foundation/theme/tokens';
import { captureView } from '@/platform/device/captureView';
import { DrawnPicture } from '@/platform/media/DrawnPicture';
import { mediaColors } from './mediaColors';
import type { Size } from './previewImageFrame';

/** A picture that waits for its author's name. */
export interface UnmarkedPicture {
  uri: string;
  size: Size;
  name: string;
  /** With the address of the copy that bears the name; null when none could be made. */
  onMade(uri: string | null): void;
}

const LONGEST_SIDE = 2048;

/** Composes the copy out of sight. */
export function WatermarkedPicture({ uri, size, name, onMade }: UnmarkedPicture) {
  const view = useRef<View>(null);
  const scale = Math.min(1, LONGEST_SIDE / Math.max(size.width, size.height));
  const [width, height] = [Math.round(size.width * scale), Math.round(size.height * scale)];
  const inset = Math.round(Math.max(16, Math.min(44, width * 0.028)));
  const capture = () =>
    captureView(view, { width, height, fileName: `vorna-${Date.now()}` }).then(
      onMade,
      (error: unknown) => {
        console.warn('[preview] no name on the picture', error);
        onMade(null);
      },
    );
  const letters = { fontSize: inset, lineHeight: Math.round(inset * 1.3) };
  return (
    <View pointerEvents="none" aria-hidden style={styles.unseen}>
      <View ref={view} collapsable={false} style={[styles.copy, { width, height }]}>
        <DrawnPicture uri={uri} style={{ width, height }} onLoad={() => void capture()} />
        <View
          style={[
            styles.badge,
            {
              right: inset,
              bottom: inset,
              gap: inset * 0.5,
              paddingHorizontal: inset * 0.8,
              paddingVertical: inset * 0.45,
            },
          ]}
        >
          <Text allowFontScaling={false} style={[styles.brand, letters]}>
            Vorna
          </Text>
          <Text allowFontScaling={false} style={[styles.name, letters]}>
            @{name.trim()}
          </Text>
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  unseen: { position: 'absolute', top: 0, left: -10_000 },
  copy: { backgroundColor: fixedColors.white, overflow: 'hidden' },
  badge: {
    position: 'absolute',
    flexDirection: 'row',
    borderRadius: 9999,
    backgroundColor: fixedColors.veil,
  },
  brand: { color: mediaColors.text, fontWeight: '700' },
  name: { color: mediaColors.text, fontWeight: '500' },
});
