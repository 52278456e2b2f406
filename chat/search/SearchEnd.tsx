import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { EmptyState, LoadingState } from '@/foundation/ui/page/EmptyState';
import type { ChatSearch } from './useChatSearch';

interface SearchEndProps {
  search: Pick<ChatSearch, 'isSearchingMore' | 'hasFailed' | 'again'>;
  failed: PlainTextKey;
}

/** Stands below the hits: a spinner while older ones are searched for, or the failure with a button to try again. */
export function SearchEnd({ search, failed }: SearchEndProps) {
  const t = useTexts();
  if (search.isSearchingMore) return <LoadingState />;
  if (!search.hasFailed) return null;
  const again = { label: t('loading.retry'), onPress: search.again };
  return <EmptyState icon="cloud-offline-outline" title={t(failed)} action={again} />;
}
