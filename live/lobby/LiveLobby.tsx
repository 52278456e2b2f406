import { useQuery } from '@tanstack/react-query';
import { liveFeedQuery, type LiveFeedItem } from '@/foundation/api/live';
import { useTexts } from '@/foundation/i18n/texts';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { formatStat } from '../liveWords';
import { LiveCard } from './LiveCard';
import { LivesGrid, LivesPage } from './LivesPage';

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
  const query = useQuery({ ...liveFeedQuery, refetchInterval: FEED_EVERY_MS });
  const lineOf = ({ hostName, viewerCountApprox: viewers }: LiveFeedItem) => {
    const crowd =
      viewers === null
        ? t('live.lobby.tapToWatch')
        : t('live.lobby.watching', { count: formatStat(viewers) });
    return hostName ? `${hostName} · ${crowd}` : crowd;
  };
  return (
    <LivesPage onClose={onClose} onGoLive={onGoLive} onRefresh={query.refetch}>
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
                line={lineOf(live)}
                coverUrl={live.coverUrl}
                onPress={() => onWatch(live)}
              />
            ))}
          </LivesGrid>
        )}
      </Loaded>
    </LivesPage>
  );
}
