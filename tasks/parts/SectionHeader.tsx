import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';

interface SectionHeaderProps {
  title: string;
  /** A word that catches the eye. */
  tag?: string;
  about?: string;
}

/** The heading above a card, with a short text at the right end. */
export function SectionHeader({ title, tag, about }: SectionHeaderProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={styles.head}>
      <View style={styles.title}>
        <Text role="heading" style={[common.sectionTitle, styles.words]}>
          {title}
        </Text>
        {tag && (
          <Text
            style={[styles.tag, { color: theme.v9.brandDeep, backgroundColor: theme.v9.brandSoft }]}
          >
            {tag}
          </Text>
        )}
      </View>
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
  title: { flexGrow: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  words: { flexShrink: 1 },
  tag: {
    paddingHorizontal: 6,
    paddingVertical: 1,
    borderRadius: 6,
    overflow: 'hidden',
    ...typography.tiny,
    fontWeight: '700',
  },
});
