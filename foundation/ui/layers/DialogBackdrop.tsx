import { Pressable, StyleSheet } from 'react-native';

interface DialogBackdropProps {
  onPress: () => void;
  disabled?: boolean;
  color?: string;
}

/**
 * The dimmed screen behind a dialog or sheet; a tap on it leaves them. It stands after the dialog and
 * is drawn below it, so that a keyboard and a screen reader begin with the dialog.
 */
export function DialogBackdrop({
  onPress,
  disabled,
  color = 'rgba(0,0,0,0.45)',
}: DialogBackdropProps) {
  return (
    <Pressable
      role="button"
      aria-label="dismiss"
      disabled={disabled}
      onPress={onPress}
      style={[styles.backdrop, { backgroundColor: color }]}
    />
  );
}

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, zIndex: -1, cursor: 'auto' },
});
