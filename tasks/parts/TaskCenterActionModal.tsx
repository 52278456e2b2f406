import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Dialog } from '@/foundation/ui/layers/Dialog';

interface Choice {
  label: string;
  onPress(): void;
}

interface TaskCenterActionModalProps {
  visible: boolean;
  /** A drawing. */
  iconNode: ReactNode;
  title: string;
  /** The prize. */
  highlight?: string;
  subtitle?: string;
  primary: Choice;
  secondary?: Choice;
  /** The chosen action is running, so the dialog can't be closed. */
  loading?: boolean;
  onClose(): void;
}

/** Asks before a card or draw is used, and shows prizes. */
export function TaskCenterActionModal(props: TaskCenterActionModalProps) {
  const { visible, iconNode, title, highlight, subtitle, loading, onClose } = props;
  const { primary, secondary } = props;
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <Dialog visible={visible} isLocked={loading} onClose={onClose}>
      <View style={styles.picture}>{iconNode}</View>
      <Text role="heading" style={[common.titleMd, styles.centred]}>
        {title}
      </Text>
      {highlight ? (
        <Text style={[common.titleLg, styles.centred, { color: theme.v9.brandDeep }]}>
          {highlight}
        </Text>
      ) : null}
      {subtitle ? <Text style={[common.bodyText, styles.centred]}>{subtitle}</Text> : null}
      <Button block label={primary.label} loading={loading} onPress={primary.onPress} />
      {secondary && (
        <Button
          block
          kind="tonal"
          label={secondary.label}
          disabled={loading}
          onPress={secondary.onPress}
        />
      )}
    </Dialog>
  );
}

const styles = StyleSheet.create({
  picture: { alignItems: 'center' },
  centred: { textAlign: 'center' },
});
