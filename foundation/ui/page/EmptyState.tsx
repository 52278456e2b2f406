import { Image } from 'expo-image';
import { useEffect, useState, type ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import chats from '@/assets/empty/chats.svg';
import live from '@/assets/empty/live.svg';
import moments from '@/assets/empty/moments.svg';
import notices from '@/assets/empty/notices.svg';
import offline from '@/assets/empty/offline.svg';
import people from '@/assets/empty/people.svg';
import search from '@/assets/empty/search.svg';
import wallet from '@/assets/empty/wallet.svg';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon, type IconName } from '@/foundation/ui/Icon';

const DRAWINGS = { chats, live, moments, notices, offline, people, search, wallet };

interface EmptyStateProps {
  /** For whole pages; smaller places use `icon`. */
  drawing?: keyof typeof DRAWINGS;
  icon?: IconName;
  title: string;
  subtitle?: string;
  /** The next step that it offers. */
  action?: { label: string; onPress: () => void };
  /** More than one way on, such as two buttons. */
  children?: ReactNode;
}

/** Says why a page shows nothing, and what to do about it. */
export function EmptyState(props: EmptyStateProps) {
  const { drawing, icon, title, subtitle, action, children } = props;
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={common.emptyWrap}>
      {drawing && <Image aria-hidden source={DRAWINGS[drawing]} style={styles.drawing} />}
      {icon && (
        <View style={[styles.ground, { backgroundColor: theme.v9.iconTileBg }]}>
          <Icon name={icon} size={32} color={theme.v9.brandDeep} />
        </View>
      )}
      <Text role="heading" style={[common.emptyTitle, styles.title]}>
        {title}
      </Text>
      {subtitle ? <Text style={common.emptySubtitle}>{subtitle}</Text> : null}
      {action && (
        <Button kind="tonal" label={action.label} onPress={action.onPress} style={styles.action} />
      )}
      {children && <View style={styles.ways}>{children}</View>}
    </View>
  );
}

/** Most waits are over before anybody needs to be told of them. */
const SLOW_AFTER_MS = 200;

interface WhenSlowProps {
  afterMs?: number;
  /** Shown until then. */
  before?: ReactNode;
  children: ReactNode;
}

/** Shows a spinner or the like once a wait is long; in a short one it would only flash. */
export function WhenSlow({ afterMs = SLOW_AFTER_MS, before, children }: WhenSlowProps) {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), afterMs);
    return () => clearTimeout(timer);
  }, [afterMs]);
  return isSlow ? children : before;
}

/** Fills a page whose content is on its way. */
export function LoadingState() {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  return (
    <View style={styles.wait}>
      <WhenSlow>
        <ActivityIndicator aria-label={t('loading.text')} aria-busy color={v9.brandDeep} />
      </WhenSlow>
    </View>
  );
}

/** By then a line that is only slow has come up. */
const NO_LINE_AFTER_MS = 5000;

/** Stands in place of a list until the chat service can be reached, which is tried again all the time. */
export function WaitingForChat() {
  const t = useTexts();
  return (
    <WhenSlow afterMs={NO_LINE_AFTER_MS} before={<LoadingState />}>
      <EmptyState
        icon="cloud-offline-outline"
        title={t('loading.noLine')}
        subtitle={t('loading.noLineSub')}
      />
    </WhenSlow>
  );
}

const styles = StyleSheet.create({
  drawing: { width: 160, height: 130 },
  ground: {
    width: 72,
    height: 72,
    borderRadius: 36,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { textAlign: 'center' },
  action: { marginTop: 12, minWidth: 144 },
  ways: { alignSelf: 'stretch', marginTop: 12, gap: 10 },
  wait: { flex: 1, minHeight: 96, alignItems: 'center', justifyContent: 'center' },
});
