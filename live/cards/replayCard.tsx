import type { CardKind, CardProps } from '@/chat/kinds/cards/cardKind';
import { useTexts } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { parseReplayCardPayload, type ReplayCardPayload } from './shareCards';
import { ShareCard } from './ShareCard';

interface ReplayChatMessageCardProps {
  payload: ReplayCardPayload;
  onLongPress?(): void;
}

export function ReplayChatMessageCard({ payload, onLongPress }: ReplayChatMessageCardProps) {
  const t = useTexts();
  const { replayId, title, hostName, liveDate, coverUrl } = payload;
  return (
    <ShareCard
      coverUrl={coverUrl}
      icon="play-outline"
      tag={t('live.replay.cardTag')}
      title={title || t('live.replay.titleFallback')}
      host={[hostName || t('live.replay.hostFallback'), liveDate].filter(Boolean).join(' · ')}
      onPress={() =>
        navigationRef.navigate('ReplayPlayback', { replayId, ...(title && { title }) })
      }
      onLongPress={onLongPress}
    />
  );
}

export const replayCard: CardKind<ReplayCardPayload> = {
  read: parseReplayCardPayload,
  placement: 'bare',
  Element: ({ card, onLongPress }: CardProps<ReplayCardPayload>) => (
    <ReplayChatMessageCard payload={card} onLongPress={onLongPress} />
  ),
  preview: (_card, t) => t('preview.system'),
};
