import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { appealColors, type Tone } from './appealPalette';

interface StatusCardProps {
  tone: Tone;
  icon?: IconName;
  title: string;
  body?: string;
  /** A smaller line, such as a time. */
  sub?: string;
}

/** The state of a penalty or an appeal, at the top of its page. */
export function StatusCard({ tone, icon, title, body, sub }: StatusCardProps) {
  const common = commonStylesFor(useAppTheme().theme);
  const { ground, words } = appealColors[tone];
  return (
    <View style={[common.card, styles.card, { backgroundColor: ground }]}>
      {icon && <Icon name={icon} size={24} color={words} />}
      <View style={styles.texts}>
        <Text role="heading" style={[common.rowTitleMedium, { color: words }]}>
          {title}
        </Text>
        {body ? <Text style={[common.bodyText, { color: words }]}>{body}</Text> : null}
        {sub ? <Text style={[common.subText, { color: words }]}>{sub}</Text> : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', gap: 12 },
  texts: { flex: 1, gap: 4 },
});
