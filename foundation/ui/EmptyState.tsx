import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from './Button';
import { Icon, type IconName } from './Icon';

interface EmptyStateProps {
  icon: IconName;
  title: string;
  subtitle?: string;
  /** What the user can do next. */
  action?: { label: string; onPress: () => void };
}

/** Says why a page shows nothing, and what to do about it. */
export function EmptyState({ icon, title, subtitle, action }: EmptyStateProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={common.emptyWrap}>
      <View style={[styles.ground, { backgroundColor: theme.v9.iconTileBg }]}>
        <Icon name={icon} size={32} color={theme.v9.brandDeep} />
      </View>
      <Text role="heading" style={[common.emptyTitle, styles.title]}>
        {title}
      </Text>
      {subtitle ? <Text style={common.emptySubtitle}>{subtitle}</Text> : null}
      {action && (
        <Button kind="tonal" label={action.label} onPress={action.onPress} style={styles.action} />
      )}
    </View>
  );
}

/** Fills a page whose content is on its way. */
export function LoadingState() {
  const { v9 } = useAppTheme().theme;
  return (
    <View role="progressbar" aria-busy style={styles.wait}>
      <ActivityIndicator color={v9.brand} />
    </View>
  );
}

const styles = StyleSheet.create({
  ground: {
    width: 72,
    height: 72,
    borderRadius: 36,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { textAlign: 'center' },
  action: { marginTop: 12, minWidth: 144 },
  wait: { flex: 1, minHeight: 96, alignItems: 'center', justifyContent: 'center' },
});
