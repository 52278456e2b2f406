import { useTexts } from '@/foundation/i18n/texts';
import { EndedPage } from '@/live/ended/EndedPage';
import { minutesOf } from '../roomWords';
import { useBack } from '@/live/useBack';

interface LiveEndPageProps {
  viewers: number;
  likes: number;
  /** In milliseconds. */
  duration: number;
  onBack(): void;
}

/** What a live has come to. */
export function LiveEndPage({ viewers, likes, duration, onBack }: LiveEndPageProps) {
  const t = useTexts();
  useBack(onBack);
  return (
    <EndedPage
      title={t('seated.liveEnd.title')}
      about={t('seated.liveEnd.summaryLabel')}
      figures={[
        [String(viewers), t('seated.liveEnd.totalViewers')],
        [
          t('seated.liveEnd.durationValue', { minutes: minutesOf(duration) }),
          t('seated.liveEnd.duration'),
        ],
        [String(likes), t('seated.liveEnd.likeCount')],
      ]}
      back={t('common.back')}
      onClose={onBack}
    />
  );
}
