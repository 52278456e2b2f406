import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { RemoteImage } from '@/foundation/ui/RemoteImage';
import { liveColors } from '@/live/liveColors';
import type { LiveHost } from '@/live/room/chrome/TopBar';

interface LiveCardProps {
  title: string;
  /** The line below the title: the host's name, or the number of viewers. */
  subtitle: string;
  coverUrl?: string | null;
  /** Stands where there is no cover. */
  host?: LiveHost;
  /** The room asks for a code. */
  isLocked?: boolean;
  /** The user is joining this live. */
  isJoining?: boolean;
  onPress(): void;
}

/** A live in the list; two stand in a row. */
export function LiveCard(props: LiveCardProps) {
  const { title, subtitle, coverUrl, host, isLocked, isJoining, onPress } = props;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <Tappable
      feedback="highlight"
      aria-busy={isJoining}
      disabled={isJoining}
      onPress={onPress}
      style={[styles.card, { backgroundColor: theme.v9.bgCard }]}
    >
      <View style={[styles.cover, { backgroundColor: theme.v9.bgField }]}>
        {host ? (
          <SystemImAvatar userId={host.id} uri={host.avatar} name={host.name} size={72} />
        ) : (
          <Icon name="image-outline" size={28} color={theme.v9.textSub} />
        )}
        {coverUrl ? (
          <RemoteImage source={coverUrl} contentFit="cover" style={StyleSheet.absoluteFill} />
        ) : null}
        <Text {...SNUG_TEXT} style={styles.badge}>
          {t('live.common.liveNow')}
        </Text>
        {isLocked && (
          <View role="img" aria-label={t('live.lobby.needsCode')} style={styles.lock}>
            <Icon name="lock-closed" size={14} color={liveColors.text} />
          </View>
        )}
        {isJoining && (
          <View style={[StyleSheet.absoluteFill, styles.joining]}>
            <ActivityIndicator color={liveColors.text} />
          </View>
        )}
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={common.fieldLabel}>
          {title}
        </Text>
        <Text numberOfLines={1} style={[styles.line, { color: theme.v9.textSub }]}>
          {subtitle}
        </Text>
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  // Two cards in a row, however wide the gap is.
  card: { flexGrow: 1, flexBasis: '40%', maxWidth: '48.5%', borderRadius: 16, overflow: 'hidden' },
  cover: { height: 150, alignItems: 'center', justifyContent: 'center' },
  badge: {
    position: 'absolute',
    top: 8,
    left: 8,
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: liveColors.onAir,
    color: liveColors.text,
    ...typography.tiny,
    fontWeight: '700',
  },
  lock: {
    position: 'absolute',
    right: 8,
    bottom: 8,
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: liveColors.deepShade,
  },
  joining: {
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: liveColors.deepShade,
  },
  texts: { padding: 10, gap: 2 },
  line: { ...typography.caption },
});
