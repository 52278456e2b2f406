import { StyleSheet, Text } from 'react-native';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { liveColors } from '@/live/liveColors';

interface PillProps {
  icon: IconName;
  text: string;
  /** For screen readers, before the text. */
  label: string;
  onPress(): void;
}

/** A small button over the picture, such as the number of viewers. */
export function Pill({ icon, text, label, onPress }: PillProps) {
  return (
    <Tappable aria-label={`${label} ${text}`} onPress={onPress} style={styles.pill}>
      <Icon name={icon} size={14} color={liveColors.text} />
      <Text {...SNUG_TEXT} style={styles.text}>
        {text}
      </Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  pill: {
    height: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    borderRadius: 12,
    backgroundColor: liveColors.shade,
  },
  text: {
    color: liveColors.text,
    ...typography.caption,
    fontWeight: '600',
    fontVariant: ['tabular-nums'],
  },
});
