import { StyleSheet, View } from 'react-native';
import type { KeyboardRoomProps } from './KeyboardRoom.types';

/** The browser's window ends above the keyboard by itself. */
export function KeyboardRoom({ children }: KeyboardRoomProps) {
  return (
    <View pointerEvents="box-none" style={styles.fill}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
