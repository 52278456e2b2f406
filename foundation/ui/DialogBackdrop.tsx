import { Pressable, StyleSheet } from 'react-native';

interface DialogBackdropProps {
  onPress: () => void;
  disabled?: boolean;
}

/** The dimmed screen behind a dialog; a tap on it leaves the dialog. */
export function DialogBackdrop({ onPress, disabled }: DialogBackdropProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="dismiss"
      disabled={disabled}
      onPress={onPress}
      style={styles.backdrop}
    />
  );
}

const styles = StyleSheet.create({
  // Not a stop for the keyboard: the dialog's own buttons come first.
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.45)', cursor: 'auto' },
});
