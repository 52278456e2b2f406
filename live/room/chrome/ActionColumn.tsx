import type { PropsWithChildren } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

/** On lower pages four buttons reach the one that leaves the live. */
const LOW = 480;

/** The round buttons at the edge of a live: one above another, or side by side on a phone on its side. */
export function ActionColumn({ children }: PropsWithChildren) {
  const { width, height } = useWindowDimensions();
  const isRow = height < LOW && width > height;
  return (
    <View pointerEvents="box-none" style={[styles.column, isRow && styles.row]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { alignItems: 'center', gap: 12 },
  row: { flexDirection: 'row', alignItems: 'flex-start' },
});
