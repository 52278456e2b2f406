import { memo } from 'react';
import {
  StyleSheet,
  Text,
  View,
  type StyleProp,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { fixedColors, typography } from '@/foundation/theme/tokens';

interface BadgeProps {
  /** The count as it is shown, such as "3" or "99+"; without one, a plain dot. */
  value?: string;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

export const Badge = memo(function Badge({ value, containerStyle, textStyle }: BadgeProps) {
  if (!value) return <View style={[styles.box, styles.dot, containerStyle]} />;
  return (
    <View style={[styles.box, styles.count, containerStyle]}>
      <Text allowFontScaling={false} style={[styles.text, textStyle]}>
        {value}
      </Text>
    </View>
  );
});

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', backgroundColor: fixedColors.badge },
  dot: { minWidth: 10, height: 10, borderRadius: 5 },
  count: { minWidth: 16, height: 16, borderRadius: 8, paddingHorizontal: 5 },
  text: {
    color: fixedColors.white,
    fontSize: typography.tiny.fontSize,
    fontWeight: '600',
    lineHeight: 14,
  },
});
