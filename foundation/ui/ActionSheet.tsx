import { StyleSheet, Text, View } from 'react-native';
import Animated, { Easing, SlideInDown } from 'react-native-reanimated';
import { useAppTheme } from '@/foundation/theme/theme';
import { AppModal } from './AppModal';
import { DialogBackdrop } from './DialogBackdrop';
import { Icon, type IconName } from './Icon';
import { useAppSafeAreaInsets } from './safeArea';
import { Tappable } from './Tappable';

export interface SheetAction {
  key: string;
  label: string;
  icon: IconName;
  destructive?: boolean;
  onPress: () => void;
}

interface PostActionSheetProps {
  visible: boolean;
  title?: string;
  cancelLabel: string;
  actions: readonly SheetAction[];
  onClose: () => void;
}

// The sheet slides while the ground behind it fades.
const slideIn = SlideInDown.duration(280).easing(Easing.bezier(0.2, 0, 0, 1));

/** Offers a few actions at the lower edge. The screen that shows it hides it in `onClose`. */
export function PostActionSheet(props: PostActionSheetProps) {
  const { visible, title, cancelLabel, actions, onClose } = props;
  const { colors } = useAppTheme().theme;
  const insets = useAppSafeAreaInsets();
  return (
    <AppModal visible={visible} onRequestClose={onClose}>
      <Animated.View
        aria-modal
        entering={slideIn}
        style={[
          styles.sheet,
          { backgroundColor: colors.bgCanvas, paddingBottom: Math.max(insets.bottom, 12) },
        ]}
      >
        <View style={styles.handle} />
        {title ? (
          <Text style={[styles.title, { color: colors.textSecondary }]}>{title}</Text>
        ) : null}
        {actions.map(({ key, label, icon, destructive, onPress }) => {
          const color = destructive ? colors.textCritical : colors.textPrimary;
          return (
            <Tappable
              key={key}
              onPress={() => {
                onClose();
                onPress();
              }}
              style={styles.action}
            >
              <Icon name={icon} size={20} color={color} />
              <Text style={[styles.label, { color }]}>{label}</Text>
            </Tappable>
          );
        })}
        <Tappable
          onPress={onClose}
          style={[styles.cancel, { backgroundColor: colors.bgSubtleSecondary }]}
        >
          <Text style={[styles.cancelLabel, { color: colors.textPrimary }]}>{cancelLabel}</Text>
        </Tappable>
      </Animated.View>
      <DialogBackdrop color="rgba(15, 23, 42, 0.42)" onPress={onClose} />
    </AppModal>
  );
}

const styles = StyleSheet.create({
  sheet: {
    marginTop: 'auto',
    borderTopLeftRadius: 22,
    borderTopRightRadius: 22,
    paddingHorizontal: 18,
    paddingTop: 10,
  },
  handle: {
    alignSelf: 'center',
    width: 38,
    height: 4,
    borderRadius: 2,
    backgroundColor: '#D0D5DD',
    marginBottom: 12,
  },
  title: { fontSize: 13, textAlign: 'center', marginBottom: 6 },
  action: { minHeight: 54, flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { flexShrink: 1, fontSize: 16 },
  cancel: {
    height: 50,
    marginTop: 8,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  cancelLabel: { fontSize: 16, fontWeight: '600' },
});
