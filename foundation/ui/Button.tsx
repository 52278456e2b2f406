import { ActivityIndicator, StyleSheet, Text, type StyleProp, type ViewStyle } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme, type AppTheme } from '@/foundation/theme/theme';
import { Icon, type IconName } from './Icon';
import { SNUG_TEXT } from './snugText';
import { Tappable } from './Tappable';

type ButtonKind = 'primary' | 'tonal' | 'outline' | 'danger' | 'dangerOutline' | 'small';

interface ButtonProps {
  label: string;
  onPress: () => void;
  kind?: ButtonKind;
  icon?: IconName;
  disabled?: boolean;
  /** The action runs: a spinner takes the label's place and taps do nothing. */
  loading?: boolean;
  /** As wide as its container. */
  block?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function Button(props: ButtonProps) {
  const { label, onPress, kind = 'primary', icon, disabled, loading, block, style } = props;
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { box, text } = looksFor(theme)[kind];
  const color = StyleSheet.flatten(text).color;
  return (
    <Tappable
      aria-label={label}
      aria-busy={loading}
      disabled={disabled || loading}
      onPress={onPress}
      style={[box, styles.row, block && common.btnBlock, disabled && common.btnDisabled, style]}
    >
      {icon && (
        <Icon name={icon} size={18} color={String(color)} style={loading && styles.unseen} />
      )}
      <Text {...SNUG_TEXT} numberOfLines={2} style={[text, styles.label, loading && styles.unseen]}>
        {label}
      </Text>
      {loading && <ActivityIndicator size="small" color={color} style={StyleSheet.absoluteFill} />}
    </Tappable>
  );
}

function looksFor(theme: AppTheme) {
  const common = commonStylesFor(theme);
  return {
    primary: { box: common.btnPrimary, text: common.btnPrimaryText },
    tonal: { box: common.btnTonal, text: common.btnTonalText },
    outline: { box: common.btnOutline, text: common.btnOutlineText },
    danger: { box: common.btnDangerSolid, text: common.btnDangerSolidText },
    dangerOutline: { box: common.btnDangerText, text: common.btnDangerTextText },
    small: { box: common.btnTonalSm, text: common.btnTonalSmText },
  };
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8, paddingVertical: 4 },
  label: { flexShrink: 1, textAlign: 'center' },
  // The label keeps its place, so that the button keeps its width.
  unseen: { opacity: 0 },
});
