import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { PointsCoin } from '@/foundation/ui/PointsCoin';
import { SNUG_TEXT } from '@/foundation/ui/snugText';

/** A badge with the points for something. */
export function PointsPill({ text }: { text: string }) {
  const { theme } = useAppTheme();
  return (
    <View style={[styles.pill, { backgroundColor: theme.v9.gold }]}>
      <PointsCoin size={14} />
      <Text {...SNUG_TEXT} style={[commonStylesFor(theme).subText, { color: theme.v9.textTitle }]}>
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    paddingLeft: 4,
    paddingRight: 8,
    paddingVertical: 1,
    borderRadius: 10,
  },
});
