import { useTexts } from '@/foundation/i18n/texts';
import { EndedPage } from '@/live/ended/EndedPage';
import { toWholeMinutes } from '@/live/seated/pages/liveFormats';
import { useBackHandler } from '@/live/useBackHandler';

interface LiveEndPageProps {
  viewers: number;
  likes: number;
  /** In milliseconds. */
  duration: number;
  onBack(): void;
}

/** The numbers of a live that has ended. */
export function LiveEndPage({ viewers, likes, duration, onBack }: LiveEndPageProps) {
  const t = useTexts();
  useBackHandler(onBack);
  return (
    <EndedPage
      title={t('seated.liveEnd.title')}
      about={t('seated.liveEnd.summaryLabel')}
      figures={[
        [String(viewers), t('seated.liveEnd.totalViewers')],
        [
          t('seated.liveEnd.durationValue', { minutes: toWholeMinutes(duration) }),
          t('seated.liveEnd.duration'),
        ],
        [String(likes), t('seated.liveEnd.likeCount')],
      ]}
      back={t('common.back')}
      onClose={onBack}
    />
  );
}
