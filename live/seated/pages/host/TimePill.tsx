import { useEffect, useState } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import { Pill } from '@/live/room/chrome/Pill';
import { formatLiveDuration } from '../liveFormats';

/** How long a live has run by now; behind it, how good the line is. */
export function TimePill({ since, onPress }: { since: number; onPress(): void }) {
  const t = useTexts();
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <Pill
      icon="time-outline"
      text={formatLiveDuration(since, now)}
      label={t('seated.networkQualityPanel.title')}
      onPress={onPress}
    />
  );
}
