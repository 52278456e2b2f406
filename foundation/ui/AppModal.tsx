import type { ReactNode } from 'react';
import { Modal, StyleSheet, View } from 'react-native';
import { ToastHost } from './toasts';

interface AppModalProps {
  visible: boolean;
  /** The system's back action. */
  onRequestClose: () => void;
  children: ReactNode;
}

/** A layer over the whole screen, system bars included. Toasts show above it. */
export function AppModal({ visible, onRequestClose, children }: AppModalProps) {
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      visible={visible}
      animationType="fade"
      onRequestClose={onRequestClose}
    >
      <View style={styles.fill}>
        {children}
        <ToastHost />
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
