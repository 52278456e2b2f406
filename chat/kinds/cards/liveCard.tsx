import { useTexts } from '@/foundation/i18n/texts';
import { openLiveFromShare } from '@/live/openLive';
import { parseLiveCardPayload, type LiveCardPayload } from './shareCards';
import type { CardKind, CardProps } from './cardKind';
import { ShareCard } from './ShareCard';

interface LiveChatMessageCardProps {
  payload: LiveCardPayload;
  onLongPress?(): void;
}

export function LiveChatMessageCard({ payload, onLongPress }: LiveChatMessageCardProps) {
  const t = useTexts();
  return (
    <ShareCard
      coverUrl={payload.coverUrl}
      icon="radio-outline"
      tag={t('live.share.cardTag')}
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
