import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SNUG_TEXT } from './snugText';
import { Tappable } from './Tappable';

interface PillTabsProps<T extends string> {
  tabs: readonly { key: T; label: string }[];
  active: T;
  onChange: (key: T) => void;
}

/** Switches between a few views of the same page. */
export function PillTabs<T extends string>({ tabs, active, onChange }: PillTabsProps<T>) {
  const common = commonStylesFor(useAppTheme().theme);
  const canWrap = tabs.some(({ label }) => label.includes(' '));
  return (
    <View role="tablist" style={common.pillTabRow}>
      {tabs.map(({ key, label }) => {
        const isActive = key === active;
        return (
          <Tappable
            key={key}
            role="tab"
            aria-selected={isActive}
            onPress={() => onChange(key)}
            style={[
              common.pillTab,
              styles.tab,
              tabs.length > 2 && styles.byLabel,
              canWrap && !label.includes(' ') && styles.whole,
              isActive && common.pillTabActive,
            ]}
          >
            <Text
              {...SNUG_TEXT}
              numberOfLines={2}
              // Three and more have no room to grow.
              allowFontScaling={tabs.length < 3}
              style={[common.pillTabText, styles.label, isActive && common.pillTabTextActive]}
            >
              {label}
            </Text>
          </Tappable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  tab: { flexGrow: 1, flexShrink: 1, flexBasis: 0, paddingHorizontal: 8 },
  // Among several, a long label gets more of the room.
  byLabel: { flexBasis: 'auto' },
  // A single word can't wrap: the other tabs shrink instead.
  whole: { flexShrink: 0 },
  label: { textAlign: 'center' },
});
