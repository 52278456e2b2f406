import { ScrollView, StyleSheet, Text } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { Sheet } from './Sheet';
import { Tappable } from '@/foundation/ui/Tappable';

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

/** Offers a few actions at the lower edge. The screen that shows it hides it in `onClose`. */
export function PostActionSheet(props: PostActionSheetProps) {
  const { visible, title, cancelLabel, actions, onClose } = props;
  const { colors } = useAppTheme().theme;
  return (
    <Sheet visible={visible} onClose={onClose}>
      {title ? (
        <Text role="heading" style={[styles.title, { color: colors.textSecondary }]}>
          {title}
        </Text>
      ) : null}
      <ScrollView style={styles.actions}>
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
      </ScrollView>
      <Tappable
        onPress={onClose}
        style={[styles.cancel, { backgroundColor: colors.bgSubtleSecondary }]}
      >
        <Text style={[styles.cancelLabel, { color: colors.textPrimary }]}>{cancelLabel}</Text>
      </Tappable>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  title: { ...typography.small, textAlign: 'center' },
  actions: { flexGrow: 0, flexShrink: 1 },
  action: { minHeight: 54, flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { flexShrink: 1, ...typography.large },
  cancel: { height: 50, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  cancelLabel: { ...typography.large, fontWeight: '600' },
});
