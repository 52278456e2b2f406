import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { shadow } from '@/foundation/theme/tokens';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { AppModal } from './AppModal';
import { DialogBackdrop } from './DialogBackdrop';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';

interface DialogProps {
  visible: boolean;
  /** The system's back action, Escape, or a tap beside the card. */
  onClose: () => void;
  /** Something runs that has to end first: nothing closes the dialog. */
  isLocked?: boolean;
  hidesPage?: boolean;
  role?: 'alert';
  /** Of the card. */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A card in the middle of the dimmed screen, for questions that have to be answered first. */
export function Dialog({
  visible,
  onClose,
  isLocked = false,
  hidesPage,
  role,
  style,
  children,
}: DialogProps) {
  const { v9, radius } = useAppTheme().theme;
  const { top, bottom } = useAppSafeAreaInsets();
  const close = () => !isLocked && onClose();
  return (
    <AppModal visible={visible} onRequestClose={close}>
      <KeyboardAvoider>
        <View
          pointerEvents="box-none"
          style={[styles.place, { paddingTop: top + 20, paddingBottom: bottom + 20 }]}
        >
          <View
            role={role}
            style={[styles.card, { backgroundColor: v9.bgCard, borderRadius: radius.xl }, style]}
          >
            {children}
          </View>
        </View>
      </KeyboardAvoider>
      <DialogBackdrop isDim={visible} hidesPage={hidesPage} disabled={isLocked} onPress={onClose} />
    </AppModal>
  );
}

const styles = StyleSheet.create({
  place: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 20 },
  card: {
    width: '100%',
    maxWidth: 360,
    flexShrink: 1,
    gap: 14,
    padding: 20,
    boxShadow: shadow.high,
  },
});
