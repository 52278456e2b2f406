import { StyleSheet, Text, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';

interface UnderlineTabsProps<T extends string> {
  tabs: readonly { key: T; label: string }[];
  active: T;
  /** Larger, for the main sections of a tab. */
  isMain?: boolean;
  /** Each takes an equal part of the width. */
  isWide?: boolean;
  onChange: (key: T) => void;
}

/** Tabs with a line under the open one. */
export function UnderlineTabs<T extends string>(props: UnderlineTabsProps<T>) {
  const { tabs, active, isMain = false, isWide = false, onChange } = props;
  const { v9 } = useAppTheme().theme;
  return (
    <View role="tablist" style={[styles.row, isWide && styles.whole]}>
      {tabs.map(({ key, label }) => {
        const isActive = key === active;
        return (
          <Tappable
            key={key}
            role="tab"
            aria-selected={isActive}
            onPress={() => isActive || onChange(key)}
            style={[styles.tab, isWide && styles.wide]}
          >
            <Text
              {...SNUG_TEXT}
              style={[
                isMain ? styles.main : styles.plain,
                { color: isActive ? v9.textTitle : v9.textSub },
                isActive && styles.active,
              ]}
            >
              {label}
            </Text>
            <View style={[styles.line, isActive && { backgroundColor: v9.brand }]} />
          </Tappable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 20 },
  whole: { gap: 0 },
  tab: { minWidth: 32, height: 44, alignItems: 'center', justifyContent: 'center' },
  wide: { flex: 1 },
  main: { ...typography.title, fontWeight: '500' },
  plain: { ...typography.body, fontWeight: '500' },
  active: { fontWeight: '700' },
  line: { position: 'absolute', bottom: 2, width: 20, height: 3, borderRadius: 2 },
});
