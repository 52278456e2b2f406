import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';

interface DetailCardProps {
  title?: string;
  rows: readonly (readonly [label: string, value: string])[];
  /** Of the values. */
  color?: string;
  note?: string;
}

/** The details of a penalty or an appeal, line by line. */
export function DetailCard({ title, rows, color, note }: DetailCardProps) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={[common.card, common.sectionGap]}>
      {title ? (
        <Text role="heading" style={common.rowTitleMedium}>
          {title}
        </Text>
      ) : null}
      {rows.map(([label, value]) => (
        <View key={label} style={styles.row}>
          <Text style={common.rowValue}>{label}</Text>
          <Text style={[common.bodyText, styles.value, color ? { color } : undefined]}>
            {value || '—'}
          </Text>
        </View>
      ))}
      {note ? <Text style={common.subText}>{note}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 16, alignItems: 'baseline' },
  value: { flex: 1, textAlign: 'right' },
});
