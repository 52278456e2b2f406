import type { PropsWithChildren } from 'react';
import { StyleSheet } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';

/** The part of a window that the keyboard leaves free. Touches beside its content pass through. */
export function KeyboardRoom({ children }: PropsWithChildren) {
  return (
    <KeyboardAvoidingView behavior="padding" pointerEvents="box-none" style={styles.fill}>
      {children}
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
