import type { CardKind, CardProps } from '@/chat/kinds/cards/cardKind';
import { useQuery } from '@tanstack/react-query';
import { liveOverQuery } from '@/foundation/api/live/feed';
import { useTexts } from '@/foundation/i18n/texts';
import { openLiveFromShare } from '@/live/liveRoomRegistry';
import { parseLiveCardPayload, type LiveCardPayload } from './shareCards';
import { ShareCard } from './ShareCard';

interface LiveChatMessageCardProps {
  payload: LiveCardPayload;
  onLongPress?(): void;
}

export function LiveChatMessageCard({ payload, onLongPress }: LiveChatMessageCardProps) {
  const t = useTexts();
  const { data: isOver } = useQuery(liveOverQuery(payload.sessionId));
  return (
    <ShareCard
      coverUrl={payload.coverUrl}
      icon="radio-outline"
      tag={t(isOver ? 'live.share.cardOver' : 'live.share.cardTag')}
      title={payload.title || t('live.common.live')}
      host={payload.hostName}
      onPress={() => openLiveFromShare(payload.sessionId)}
      onLongPress={onLongPress}
    />
  );
}

export const liveCard: CardKind<LiveCardPayload> = {
  read: parseLiveCardPayload,
  placement: 'bare',
  Element: ({ card, onLongPress }: CardProps<LiveCardPayload>) => (
    <LiveChatMessageCard payload={card} onLongPress={onLongPress} />
  ),
  preview: (_card, t) => t('preview.system'),
};
