import { StyleSheet, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';

/** The card ends below its last row; a row's line would hang in the air there. */
export function ListEnd() {
  const { v9 } = useAppTheme().theme;
  return <View style={[styles.end, { backgroundColor: v9.bgCard }]} />;
}

const styles = StyleSheet.create({
  end: {
    height: 12,
    marginTop: -1,
    marginBottom: 16,
    borderBottomLeftRadius: 16,
    borderBottomRightRadius: 16,
  },
});
