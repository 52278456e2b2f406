import { LegendList } from '@legendapp/list/react-native';
import { useInfiniteQuery } from '@tanstack/react-query';
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { useNewsQuery } from '@/discover/news/newsQueries';
import { flattenPages } from '@/discover/posts/cursorPagination';
import type { SocialNewsItem, SocialNewsKind } from '@/foundation/api/social/news';
import type { PlainTextKey } from '@/foundation/i18n/texts';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { loadNextPage, NextPage } from '@/foundation/ui/lists/NextPage';
import { usePull } from '@/foundation/ui/lists/usePull';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';

interface NewsListProps {
  kind: SocialNewsKind;
  failed: PlainTextKey;
  nothing: PlainTextKey;
  header?: ReactElement;
  renderRow(item: SocialNewsItem, place: { isFirst: boolean; isLast: boolean }): ReactElement;
}

/** A list of news or articles, the newest first. */
export function NewsList({ kind, failed, nothing, header, renderRow }: NewsListProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const query = useInfiniteQuery(useNewsQuery(kind));
  const pull = usePull(() => query.refetch({ throwOnError: true }));
  const items = flattenPages(query.data);
  return (
    <LegendList
      data={items}
      extraData={items.length}
      keyExtractor={({ id }) => id}
      estimatedItemSize={120}
      renderItem={({ item, index }) => (
        <View style={styles.place}>
          {renderRow(item, { isFirst: index === 0, isLast: index === items.length - 1 })}
        </View>
      )}
      ListHeaderComponent={header && <View style={styles.place}>{header}</View>}
      ListEmptyComponent={
        <Loaded
          query={{ data: query.data && items, error: query.error, refetch: query.refetch }}
          failed={failed}
          empty={<EmptyState drawing="notices" title={t(nothing)} />}
        />
      }
      ListFooterComponent={<NextPage query={query} failed={failed} />}
      showsVerticalScrollIndicator={false}
      refreshControl={pull}
      onEndReached={() => loadNextPage(query)}
      style={[styles.list, { backgroundColor: v9.bgPage }]}
      contentContainerStyle={styles.content}
    />
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { paddingTop: 12, paddingBottom: 24 },
  place: { paddingHorizontal: 16 },
});
