import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { fixedColors } from '@/foundation/theme/tokens';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';

interface RoomFrameProps {
  isWriting: boolean;
  /** A tap beside the field ends the writing and nothing else. */
  onStopWriting(): void;
  above: ReactNode;
  /** Below `above`, at the right edge. */
  beside?: ReactNode;
  /** Stands on the lower edge, or on the keyboard. */
  children: ReactNode;
}

/** The areas for controls over the picture of a live. Touches beside them reach the picture. */
export function RoomFrame(props: RoomFrameProps) {
  const { isWriting, onStopWriting, above, beside, children } = props;
  const { top, bottom } = useAppSafeAreaInsets();
  return (
    <View pointerEvents="box-none" style={styles.frame}>
      <LinearGradient colors={SHADE_ABOVE} style={[styles.shade, styles.above]} />
      <LinearGradient colors={SHADE_BELOW} style={[styles.shade, styles.below]} />
      {isWriting && (
        <Pressable
          aria-hidden
          id="live-composer-dismiss"
          onPress={onStopWriting}
          style={StyleSheet.absoluteFill}
        />
      )}
      <KeyboardAvoider spare={bottom}>
        <View
          pointerEvents="box-none"
          style={[
            styles.lower,
            { paddingTop: top + UPPER_HEIGHT, paddingBottom: Math.max(bottom, 14) + 12 },
          ]}
        >
          {children}
        </View>
      </KeyboardAvoider>
      <View pointerEvents="box-none" style={[styles.upper, { top: top + 6 }]}>
        {above}
      </View>
      {beside && (
        <View pointerEvents="box-none" style={[styles.beside, { top: top + 58 }]}>
          {beside}
        </View>
      )}
    </View>
  );
}

/** Includes the distance from the top and to the content below. */
const UPPER_HEIGHT = 86;
const SHADE_ABOVE = [fixedColors.veil, 'transparent'] as const;
const SHADE_BELOW = ['transparent', fixedColors.deepVeil] as const;

const styles = StyleSheet.create({
  // A quick second click on the picture would mark every word over it.
  frame: { ...StyleSheet.absoluteFill, userSelect: 'none' },
  // Keeps text readable on any picture.
  shade: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
  above: { top: 0, height: 160 },
  below: { bottom: 0, height: 320 },
  upper: { position: 'absolute', left: 12, right: 12 },
  beside: { position: 'absolute', right: 6 },
  lower: { flex: 1, justifyContent: 'flex-end', paddingHorizontal: 12, gap: 16 },
});
