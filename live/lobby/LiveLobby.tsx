import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet, Text, View } from 'react-native';
import { liveFeedQuery, type LiveFeedItem } from '@/foundation/api/live';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { type } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { liveColors } from '../liveColors';
import { formatStat } from '../liveWords';

const FEED_EVERY_MS = 5000;

interface LiveLobbyProps {
  /** Above the tabs there is a way back. */
  onClose?(): void;
  onGoLive(): void;
  onWatch(live: LiveFeedItem): void;
}

/** Who is live at this moment. */
export function LiveLobby({ onClose, onGoLive, onWatch }: LiveLobbyProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const query = useQuery({ ...liveFeedQuery, refetchInterval: FEED_EVERY_MS });
  const [isScrolled, setScrolled] = useState(false);
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t('live.lobby.title')}
        onBack={onClose}
        backgroundColor={theme.v9.bgPage}
        bordered={isScrolled}
        right={
          <Tappable onPress={onGoLive} style={styles.goLive}>
            <Text {...SNUG_TEXT} style={common.headerAction}>
              {t('live.lobby.goLive')}
            </Text>
          </Tappable>
        }
      />
      <ScrollView
        contentContainerStyle={styles.content}
        onScroll={({ nativeEvent }) => setScrolled(nativeEvent.contentOffset.y > 0)}
        scrollEventThrottle={32}
        refreshControl={
          <RefreshControl refreshing={false} onRefresh={() => void query.refetch()} />
        }
      >
        <Loaded
          query={query}
          failed="live.replay.loadFailed"
          empty={
            <EmptyState
              drawing="live"
              title={t('live.lobby.empty')}
              action={{ label: t('live.lobby.goLive'), onPress: onGoLive }}
            />
          }
        >
          {(lives) => (
            <View style={styles.grid}>
              {lives.map((live) => (
                <LiveCard key={live.liveId} live={live} onPress={() => onWatch(live)} />
              ))}
            </View>
          )}
        </Loaded>
      </ScrollView>
    </View>
  );
}

function LiveCard({ live, onPress }: { live: LiveFeedItem; onPress(): void }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { title, coverUrl, viewerCountApprox: viewers } = live;
  return (
    <Tappable
      feedback="highlight"
      onPress={onPress}
      style={[styles.card, { backgroundColor: theme.v9.bgCard }]}
    >
      <View style={[styles.cover, { backgroundColor: theme.v9.bgField }]}>
        {coverUrl ? (
          <Image source={coverUrl} contentFit="cover" style={StyleSheet.absoluteFill} />
        ) : (
          <Icon name="image-outline" size={28} color={theme.v9.textSub} />
        )}
        <Text {...SNUG_TEXT} style={styles.badge}>
          {t('live.common.liveNow')}
        </Text>
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={common.fieldLabel}>
          {title || t('live.common.liveNow')}
        </Text>
        <Text numberOfLines={1} style={styles.watching}>
          <Text style={{ color: theme.v9.textSub }}>
            {viewers === null
              ? t('live.lobby.tapToWatch')
              : t('live.lobby.watching', { count: formatStat(viewers) })}
          </Text>
        </Text>
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  goLive: { minHeight: 44, paddingHorizontal: 8, justifyContent: 'center' },
  content: { flexGrow: 1, paddingHorizontal: 16, paddingBottom: 24 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  // Two in a row, whatever the gap leaves.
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
    ...type.tiny,
    fontWeight: '700',
  },
  texts: { padding: 10, gap: 2 },
  watching: { ...type.caption },
});
