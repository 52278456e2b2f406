import { StyleSheet, Text, View } from 'react-native';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { liveColors } from '@/live/liveColors';

interface RoundActionProps {
  icon: IconName;
  /** For screen readers, and below the button unless `caption` takes its place. */
  label: string;
  caption?: string;
  color?: string;
  disabled?: boolean;
  onPress(): void;
}

/** A button over the picture, with its name below. */
export function RoundAction(props: RoundActionProps) {
  const { icon, label, caption = label, color = liveColors.text, disabled, onPress } = props;
  return (
    <Tappable
      aria-label={label}
      disabled={disabled}
      onPress={onPress}
      style={[styles.action, disabled && styles.resting]}
    >
      <View style={styles.round}>
        <Icon name={icon} size={22} color={color} />
      </View>
      {caption ? (
        <Text {...SNUG_TEXT} style={styles.caption}>
          {caption}
        </Text>
      ) : null}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  action: { minWidth: 56, alignItems: 'center', gap: 2 },
  resting: { opacity: 0.5 },
  round: {
    width: 46,
    height: 46,
    borderRadius: 23,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: liveColors.shade,
  },
  caption: {
    color: liveColors.text,
    ...typography.tiny,
    fontWeight: '600',
    textShadowColor: liveColors.textShadow,
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 3,
  },
});
