import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon, type IconName } from '@/foundation/ui/Icon';

interface NoteLineProps {
  icon?: IconName;
  text: string;
}

/** A short hint in small letters. */
export function NoteLine({ icon = 'information-circle-outline', text }: NoteLineProps) {
  const { theme } = useAppTheme();
  return (
    <View style={styles.row}>
      <Icon name={icon} size={18} color={theme.v9.textSub} />
      <Text style={[commonStylesFor(theme).subText, styles.text]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8, paddingHorizontal: 4 },
  text: { flex: 1 },
});
