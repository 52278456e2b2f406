import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';

/** Above the first message that came while the user was away. */
export function NewLine() {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const line = [styles.line, { backgroundColor: v9.divider }];
  return (
    <View style={styles.row}>
      <View style={line} />
      <Text role="heading" style={[styles.text, { color: v9.brandDeep }]}>
        {t('messageList.newFromHere')}
      </Text>
      <View style={line} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, margin: 16, marginTop: 8 },
  line: { flex: 1, height: StyleSheet.hairlineWidth },
  text: { fontSize: 12, lineHeight: 16 },
});
