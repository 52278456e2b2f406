import { Pressable, type PressableProps, type StyleProp, type ViewStyle } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';

interface TappableProps extends Omit<PressableProps, 'style'> {
  style?: StyleProp<ViewStyle>;
  /** "fade" for buttons and icons, "highlight" for rows, whose ground darkens under the finger. */
  feedback?: 'fade' | 'highlight';
}

/** Anything that reacts to a tap. Give it a label when it shows no text. */
export function Tappable({ style, feedback = 'fade', ...rest }: TappableProps) {
  const { theme } = useAppTheme();
  const pressedStyle =
    feedback === 'fade' ? { opacity: 0.6 } : { backgroundColor: theme.v9.bgField };
  return (
    <Pressable role="button" style={({ pressed }) => [style, pressed && pressedStyle]} {...rest} />
  );
}
