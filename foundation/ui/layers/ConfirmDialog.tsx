import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { lightColors } from '@/foundation/theme/tokens';
import { Dialog } from './Dialog';
import { DialogBackdrop } from './DialogBackdrop';
import { Tappable } from '@/foundation/ui/Tappable';

interface ThemedConfirmDialogProps {
  visible: boolean;
  title?: string;
  message?: string;
  cancelText?: string;
  confirmText: string;
  showCancel?: boolean;
  /** The action destroys something. */
  danger?: boolean;
  confirmButtonColor?: string;
  /** The confirmed action runs; until its end nothing closes the dialog. */
  loading?: boolean;
  onCancel: () => void;
  /** A tap beside it, where that is no answer. */
  onDismiss?: () => void;
  onConfirm: () => void;
  /** Covers the parent instead of opening a layer of its own, for use inside another modal. */
  embedded?: boolean;
}

/** Asks for a yes or a no. The screen that shows it also hides it. */
export function ThemedConfirmDialog(props: ThemedConfirmDialogProps) {
  const { visible, embedded, loading, onCancel, onDismiss = onCancel } = props;
  const { colors, radius } = useAppTheme().theme;
  const card = [
    styles.card,
    {
      backgroundColor: colors.bgCanvas,
      borderColor: colors.borderInteractive,
      borderRadius: radius.lg,
    },
  ];
  if (!embedded) {
    return (
      <Dialog visible={visible} isLocked={loading} onClose={onDismiss} style={card}>
        <Question {...props} />
      </Dialog>
    );
  }
  if (!visible) return null;
  return (
    <View style={styles.embedded}>
      <View aria-modal style={card}>
        <Question {...props} />
      </View>
      <DialogBackdrop isDim disabled={loading} onPress={onDismiss} />
    </View>
  );
}

function Question(props: ThemedConfirmDialogProps) {
  const { title, message, cancelText, confirmText, showCancel = true } = props;
  const { danger, confirmButtonColor, loading = false, onCancel, onConfirm } = props;
  const { colors, fontSize, radius } = useAppTheme().theme;
  const hasMessage = Boolean(message?.trim());
  // In both themes: white words need the deeper red.
  const confirmColor = danger
    ? lightColors.textCritical
    : (confirmButtonColor ?? colors.bgActionPrimary);
  return (
    <>
      {title ? (
        <Text
          role="heading"
          style={[
            styles.title,
            {
              color: colors.textPrimary,
              fontSize: fontSize.lg,
              marginBottom: hasMessage ? 8 : 20,
            },
          ]}
        >
          {title}
        </Text>
      ) : null}
      {hasMessage && (
        <Text style={[styles.message, { color: colors.textSecondary, fontSize: fontSize.md }]}>
          {message}
        </Text>
      )}
      <View style={styles.actions}>
        {showCancel && (
          <Tappable
            disabled={loading}
            onPress={onCancel}
            style={[
              styles.button,
              { backgroundColor: colors.bgSubtleSecondary, borderRadius: radius.md },
              loading && styles.resting,
            ]}
          >
            <Text style={{ color: colors.textPrimary, fontSize: fontSize.md }}>{cancelText}</Text>
          </Tappable>
        )}
        <Tappable
          aria-label={confirmText}
          aria-busy={loading}
          disabled={loading}
          onPress={onConfirm}
          style={[styles.button, { backgroundColor: confirmColor, borderRadius: radius.md }]}
        >
          {loading ? (
            <ActivityIndicator size="small" color={colors.textOnSolidPrimary} />
          ) : (
            <Text
              style={[
                styles.confirmText,
                { color: colors.textOnSolidPrimary, fontSize: fontSize.md },
              ]}
            >
              {confirmText}
            </Text>
          )}
        </Tappable>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  embedded: {
    ...StyleSheet.absoluteFill,
    zIndex: 1100,
    elevation: 1100,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 20,
  },
  card: { width: '100%', maxWidth: 320, padding: 20, gap: 0, borderWidth: 1 },
  title: { fontWeight: '600' },
  message: { lineHeight: 22, marginBottom: 20 },
  actions: { flexDirection: 'row', justifyContent: 'flex-end', gap: 12 },
  button: {
    // Long words take a second line rather than push the other button out of the card.
    flexShrink: 1,
    minWidth: 80,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 16,
  },
  confirmText: { fontWeight: '600', textAlign: 'center' },
  resting: { opacity: 0.5 },
});
