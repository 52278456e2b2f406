import { StyleSheet } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import type { KeyboardAvoiderProps } from './KeyboardAvoider.types';

/** The part of a window that the keyboard leaves free. Touches beside its content pass through. */
export function KeyboardAvoider({ spare = 0, children }: KeyboardAvoiderProps) {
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
