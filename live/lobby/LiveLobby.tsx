import { useQuery } from '@tanstack/react-query';
import { StyleSheet, Text, View } from 'react-native';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { liveFeedQuery, type LiveFeedItem } from '@/foundation/api/live/feed';
import { endLiveKitLive } from '@/foundation/api/live/sessions';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { myId } from '@/foundation/session/perAccount';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { StoreName } from '@/platform/im/constants';
import { livesEndedHere } from '@/live/endOwnLive';
import { ReadyReplays } from '@/live/replays/ReadyReplays';
import { formatStat } from '@/live/liveWords';
import { liveRoomSurface } from '@/live/liveRoomRegistry';
import { LiveCard } from './LiveCard';
import { LivesGrid, LivesPage } from './LivesPage';
import { OwnLiveDialog } from './OwnLiveDialog';
import { liveKey } from '@/foundation/api/live/liveCalls';

const FEED_EVERY_MS = 5000;

interface LiveLobbyProps {
  /** Above the tabs there is a way back. */
  onClose?(): void;
  onGoLive(): void;
  onWatch(live: LiveFeedItem): void;
}

const MOST_REPLAYS = 6;

/** The list of running lives. */
export function LiveLobby({ onClose, onGoLive, onWatch }: LiveLobbyProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const blocked = useEngineData(StoreName.FRIEND, 'blacklist');
  const ended = useStore(livesEndedHere);
  const query = useQuery({
    ...liveFeedQuery,
    select: (lives) =>
      lives.filter(
        ({ hostImUserId, liveId }) => !blocked.includes(hostImUserId) && !ended.includes(liveId),
      ),
    refetchInterval: FEED_EVERY_MS,
  });
  // Data from before this page opened may contain a live that has ended here since.
  const own = query.isFetchedAfterMount
    ? query.data?.find((live) => live.hostImUserId === myId() && !liveRoomSurface(live.liveId))
    : undefined;
  const lineOf = ({ hostName, viewerCountApprox: viewers }: LiveFeedItem) => {
    const crowd =
      viewers === null
        ? t('live.lobby.tapToWatch')
        : t('live.lobby.watching', { count: formatStat(viewers) });
    return hostName ? `${crowd} · ${hostName}` : crowd;
  };
  return (
    <LivesPage
      onClose={onClose}
      onGoLive={onGoLive}
      onRefresh={() =>
        queryClient.refetchQueries({ queryKey: liveKey, type: 'active' }, { throwOnError: true })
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
          <LivesGrid>
            {lives.map((live) => (
              <LiveCard
                key={live.liveId}
                title={live.title || t('live.common.liveNow')}
                subtitle={lineOf(live)}
                coverUrl={live.coverUrl}
                host={{ id: live.hostImUserId, name: live.hostName }}
                onPress={() => onWatch(live)}
              />
            ))}
          </LivesGrid>
        )}
      </Loaded>
      {query.data && (
        <View style={styles.replays}>
          <ReadyReplays
            most={MOST_REPLAYS}
            heading={
              <Text role="heading" style={common.sectionTitle}>
                {t('live.replay.recommended')}
              </Text>
            }
          />
        </View>
      )}
      <OwnLiveDialog
        live={own && { id: own.liveId, title: own.title }}
        onGoOn={() => own && onWatch(own)}
        end={async () => {
          if (own) await endLiveKitLive(own.liveId);
          await query.refetch();
        }}
      />
    </LivesPage>
  );
}

const styles = StyleSheet.create({ replays: { gap: 12, paddingTop: 24 } });
