import { StyleSheet, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';

const RADIUS = 16;

/** Rounds the last row's lower corners and takes its line, which would hang in the air there. */
export function ListEnd() {
  const { v9 } = useAppTheme().theme;
  return (
    <View style={styles.end}>
      <View style={[styles.frame, { borderColor: v9.bgPage }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  end: {
    height: RADIUS + 1,
    marginTop: -RADIUS - 1,
    marginBottom: RADIUS,
    overflow: 'hidden',
    pointerEvents: 'none',
  },
  // Lies around the card; of its inner edge only the lower corners are seen.
  frame: {
    position: 'absolute',
    left: -RADIUS,
    right: -RADIUS,
    bottom: 1 - RADIUS,
    height: RADIUS * 4,
    borderWidth: RADIUS,
    borderRadius: RADIUS * 2,
  },
});
