import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';

interface LevelRowProps {
  title: string;
  level: number;
  /** The lowest is 0. */
  highest: number;
  step?: number;
  onChange(level: number): void;
}

/** How much of something there is, and a little less or more of it. */
export function LevelRow({ title, level, highest, step = 1, onChange }: LevelRowProps) {
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  const set = (next: number) => onChange(Math.min(highest, Math.max(0, next)));
  const button = (icon: 'remove' | 'add', next: number) => (
    <Tappable
      aria-label={`${title} ${icon === 'add' ? '+' : '−'}`}
      disabled={next < 0 || next > highest}
      onPress={() => set(next)}
      style={[styles.button, (next < 0 || next > highest) && common.btnDisabled]}
    >
      <Icon name={icon} size={20} color={v9.brandDeep} />
    </Tappable>
  );
  return (
    <View style={styles.row}>
      <Text {...SNUG_TEXT} style={[common.rowTitle, styles.title]}>
        {title}
      </Text>
      {button('remove', level - step)}
      <View
        role="progressbar"
        aria-label={title}
        aria-valuemin={0}
        aria-valuemax={highest}
        aria-valuenow={level}
        style={[styles.track, { backgroundColor: v9.divider }]}
      >
        <View
          style={[styles.part, { width: `${(100 * level) / highest}%`, backgroundColor: v9.brand }]}
        />
      </View>
      {button('add', level + step)}
      <Text {...SNUG_TEXT} style={[common.rowValue, styles.level]}>
        {level}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 56, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  title: { width: 118 },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  track: { flex: 1, height: 4, borderRadius: 2, overflow: 'hidden' },
  part: { height: 4 },
  level: { width: 28, textAlign: 'right', fontVariant: ['tabular-nums'] },
});
