import { useTexts } from '@/foundation/i18n/texts';
import { EndedPage } from '@/live/ended/EndedPage';
import { minutesOf } from '../roomWords';
import { useBack } from '@/live/useBack';

interface LiveEndPageProps {
  title: string;
  viewers: number;
  likes: number;
  /** In milliseconds. */
  duration: number;
  onBack(): void;
}

/** What a live has come to. */
export function LiveEndPage({ title, viewers, likes, duration, onBack }: LiveEndPageProps) {
  const t = useTexts();
  useBack(onBack);
  return (
    <EndedPage
      title={title}
      figures={[
        [String(viewers), t('seated.liveEnd.totalViewers')],
        [
          t('seated.liveEnd.durationValue', { minutes: minutesOf(duration) }),
          t('seated.liveEnd.duration'),
        ],
        [String(likes), t('seated.liveEnd.likeCount')],
      ]}
      back={t('live.ended.backToList')}
      onClose={onBack}
    />
  );
}
