import Ionicons from '@expo/vector-icons/Ionicons';
import type { ComponentProps } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';

export type IconName = ComponentProps<typeof Ionicons>['name'];

interface IconProps {
  name: IconName;
  size?: number;
  /** Without one, the theme's icon colour. */
  color?: string;
  style?: StyleProp<ViewStyle>;
}

/** Loads the font of the icons, which are empty until then. */
export const loadIcons = () => Ionicons.loadFont();

/** A picture beside a text or inside a labelled button; screen readers skip it. */
export function Icon({ name, size = 24, color, style }: IconProps) {
  const { theme } = useAppTheme();
  // The box keeps its size while the font is still loading, so that nothing jumps.
  return (
    <View aria-hidden style={[styles.box, { width: size, height: size }, style]}>
      <Ionicons name={name} size={size} color={color ?? theme.colors.iconPrimary} />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
