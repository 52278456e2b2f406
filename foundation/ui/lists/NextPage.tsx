import type { UseInfiniteQueryResult } from '@tanstack/react-query';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { Phrase } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { LoadFailed } from '@/foundation/ui/page/Loaded';

type PagedQuery = Pick<
  UseInfiniteQueryResult,
  'error' | 'fetchNextPage' | 'hasNextPage' | 'isFetchingNextPage' | 'isFetchNextPageError'
>;

/** For `onEndReached` of a list. After a failure the next page waits for the button of `NextPage`. */
export function loadNextPage(query: PagedQuery): void {
  const isDue = query.hasNextPage && !query.isFetchingNextPage && !query.isFetchNextPageError;
  if (isDue) void query.fetchNextPage();
}

/** The end of a list that loads page by page: a spinner, or why the next page isn't there and a button to try again. */
export function NextPage({ query, failed }: { query: PagedQuery; failed: Phrase }) {
  const { v9 } = useAppTheme().theme;
  if (query.isFetchingNextPage) {
    return (
      <View style={styles.wait}>
        <ActivityIndicator color={v9.brandDeep} />
      </View>
    );
  }
  if (!query.isFetchNextPageError) return null;
  return (
    <LoadFailed
      query={{ error: query.error, refetch: () => query.fetchNextPage() }}
      failed={failed}
    />
  );
}

const styles = StyleSheet.create({ wait: { paddingVertical: 16 } });
