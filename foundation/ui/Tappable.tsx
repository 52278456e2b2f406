import type { ReactNode } from 'react';
import {
  Pressable,
  StyleSheet,
  View,
  type PressableProps,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { isRowSwiped } from './isRowSwiped';

interface TappableProps extends Omit<PressableProps, 'style' | 'children' | 'hitSlop'> {
  style?: StyleProp<ViewStyle>;
  /** "fade" for buttons and icons, "highlight" for rows, whose ground darkens under the finger. */
  feedback?: 'fade' | 'highlight';
  children?: ReactNode;
}

/** Anything that reacts to a tap, however small it looks. Give it a label when it shows no text. */
export function Tappable(props: TappableProps) {
  const { style, feedback = 'fade', onPress, children, ...rest } = props;
  const { theme } = useAppTheme();
  const isRow = feedback === 'highlight';
  const pressedStyle = isRow ? { backgroundColor: theme.v9.bgField } : styles.faded;
  return (
    <Pressable
      role="button"
      style={({ pressed }) => [style, pressed && pressedStyle]}
      onPress={onPress && ((event) => !isRowSwiped.get() && onPress(event))}
      {...rest}
    >
      {!isRow && (
        <View style={styles.middle}>
          <View collapsable={false} style={styles.reach} />
        </View>
      )}
      {children}
    </Pressable>
  );
}

const FINGER = 44;

const styles = StyleSheet.create({
  faded: { opacity: 0.6 },
  // The touch area of small elements, around their middle; browsers have no `hitSlop`.
  middle: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  reach: { width: FINGER, height: FINGER },
});
