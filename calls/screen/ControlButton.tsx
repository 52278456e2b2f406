import { StyleSheet, Text, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { callColors } from './callColors';

interface ControlButtonProps {
  icon: IconName;
  label: string;
  onPress: () => void;
  /** "dark" lies on a picture. */
  variant?: 'light' | 'dark';
  danger?: boolean;
  success?: boolean;
  /** The handset lies down: hang up. */
  rotate?: boolean;
  /** A switch that is on, said to screen readers. */
  isOn?: boolean;
}

export function ControlButton(props: ControlButtonProps) {
  const { icon, label, onPress, variant = 'light', danger, success, rotate, isOn } = props;
  const { v9 } = useAppTheme().theme;
  const isDark = variant === 'dark';
  const ground = danger ? v9.dangerSolid : success ? callColors.accept : undefined;
  const plain = isDark ? callColors.button : v9.bgCard;
  const color = ground ? callColors.text : isDark ? callColors.icon : v9.textTitle;
  return (
    <Tappable
      aria-label={label}
      role={isOn === undefined ? 'button' : 'switch'}
      aria-checked={isOn}
      onPress={onPress}
      style={styles.column}
    >
      <View style={[styles.circle, { backgroundColor: ground ?? plain }]}>
        <Icon name={icon} size={26} color={color} style={rotate && styles.rotated} />
      </View>
      <Text
        {...SNUG_TEXT}
        style={[styles.label, isDark ? styles.onPicture : { color: v9.textSub }]}
      >
        {label}
      </Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  column: { width: 80, alignItems: 'center', gap: 8 },
  circle: {
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
  },
  rotated: { transform: [{ rotate: '135deg' }] },
  label: { ...typography.small },
  onPicture: {
    color: callColors.text,
    textShadowColor: callColors.shadow,
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 3,
  },
});
