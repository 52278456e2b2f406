import { useTexts } from '@/foundation/i18n/texts';
import { errorText } from '@/foundation/errors/errorText';
import { EmptyState, LoadingState } from '@/foundation/ui/page/EmptyState';
import type { IconName } from '@/foundation/ui/Icon';

interface ListStateProps {
  query: { isPending: boolean; error: Error | null; refetch(): unknown };
  icon: IconName;
  title: string;
  subtitle?: string;
  action?: { label: string; onPress: () => void };
}

/** What stands where rows would be: that they come, why they don't, or that there are none. */
export function ListState({ query, ...nothing }: ListStateProps) {
  const t = useTexts();
  if (query.isPending) return <LoadingState />;
  if (!query.error) return <EmptyState {...nothing} />;
  return (
    <EmptyState
      icon="cloud-offline-outline"
      title={errorText(query.error, 'assets.loadFailed')}
      action={{ label: t('loading.retry'), onPress: () => void query.refetch() }}
    />
  );
}
