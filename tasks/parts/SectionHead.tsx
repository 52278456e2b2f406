import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';

/** Above a card: what it holds, and a word about it at the right end. */
export function SectionHead({ title, about }: { title: string; about?: string }) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={styles.head}>
      <Text role="heading" style={[common.sectionTitle, styles.title]}>
        {title}
      </Text>
      {about ? <Text style={common.subText}>{about}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 12,
    marginTop: 8,
  },
  title: { flexGrow: 1 },
});
