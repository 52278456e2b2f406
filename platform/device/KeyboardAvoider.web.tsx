import { StyleSheet, View } from 'react-native';
import type { KeyboardAvoiderProps } from './KeyboardAvoider.types';

/** The browser's window ends above the keyboard by itself. */
export function KeyboardAvoider({ children }: KeyboardAvoiderProps) {
  return (
    <View pointerEvents="box-none" style={styles.fill}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
