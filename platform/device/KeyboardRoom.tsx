import { StyleSheet } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import type { KeyboardRoomProps } from './KeyboardRoom.types';

/** The part of a window that the keyboard leaves free. Touches beside its content pass through. */
export function KeyboardRoom({ spare = 0, children }: KeyboardRoomProps) {
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={-spare}
      pointerEvents="box-none"
      style={styles.fill}
    >
      {children}
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
