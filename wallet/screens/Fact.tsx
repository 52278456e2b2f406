import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';

interface FactProps {
  name: string;
  value: string;
  /** A long value as other pages show it. */
  short?: string;
}

/** Something that can be looked up and copied, such as the address of a contract. */
export function Fact({ name, value, short }: FactProps) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={styles.row}>
      <Text style={[common.rowValue, styles.name]}>{name}</Text>
      <View style={styles.value}>
        <Text selectable style={[common.bodyText, styles.text]}>
          {value}
        </Text>
        {short ? <Text style={[common.subText, styles.text]}>{short}</Text> : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 16,
    paddingHorizontal: 16,
    paddingVertical: 12,
  },
  name: { flexShrink: 0 },
  // Wraps, since an address is one long word.
  value: { flexShrink: 1, minWidth: 0 },
  text: { textAlign: 'right' },
});
