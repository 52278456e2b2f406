/*
 * Puts a title, a slider and the current number in one row. Slider and number both show the level
 * that the caller passes, not the finger's position, so they follow once the caller's value has
 * changed. Each new value starts its own change through attempt, without waiting for the one
 * before.
 */
import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { attempt } from '@/foundation/ui/attempt';
import { Slider } from '@/foundation/ui/Slider';
import { SNUG_TEXT } from '@/foundation/ui/snugText';

interface LevelRowProps {
  title: string;
  level: number;
  /** The lowest is 0. */
  highest: number;
  /**
   * The distance between two positions, 1 unless the caller says otherwise.
   */
  step?: number;
  /** Called again while an earlier change is still running, as the finger moves. */
  onChange(level: number): Promise<void>;
}

/** A slider for a level. */
export function LevelRow({ title, level, highest, step = 1, onChange }: LevelRowProps) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={styles.row}>
      <Text {...SNUG_TEXT} style={[common.rowTitle, styles.title]}>
        {title}
      </Text>
      <Slider
        label={title}
        value={level}
        maximumValue={highest}
        step={step}
        onValueChange={(next) => void attempt(() => onChange(next), 'seated.toast.operationFailed')}
        style={styles.slider}
      />
      <Text {...SNUG_TEXT} style={[common.rowValue, styles.level]}>
        {level}
      </Text>
    </View>
  );
}

/**
 * Title and number have fixed widths, so the slider doesn't change its length when the number
 * grows from 0 to 100.
 */
const styles = StyleSheet.create({
  row: { minHeight: 56, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  title: { width: 118 },
  slider: { flex: 1 },
  level: { width: 36, textAlign: 'right', fontVariant: ['tabular-nums'] },
});
