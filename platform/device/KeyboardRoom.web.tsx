import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

/** The browser's window ends above the keyboard by itself. */
export function KeyboardRoom({ children }: PropsWithChildren) {
  return (
    <View pointerEvents="box-none" style={styles.fill}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
