import { LegendList } from '@legendapp/list/react-native';
import { useFocusEffect } from '@react-navigation/native';
import type { UseInfiniteQueryResult } from '@tanstack/react-query';
import { useCallback, useRef, type ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import type { SocialAuthor, SocialPost } from '@/foundation/api/social/posts.types';
import type { Phrase } from '@/foundation/i18n/texts';
import { loadNextPage, NextPage } from '@/foundation/ui/lists/NextPage';
import { usePull } from '@/foundation/ui/lists/usePull';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { flattenPages, type PostPages } from './cursorPagination';
import { refetchFromFirstPage } from './postQueries';
import { PostCard } from './PostCard';

interface PostListProps {
  query: UseInfiniteQueryResult<PostPages>;
  queryKey: readonly unknown[];
  failed: Phrase;
  empty: ReactElement;
  header?: ReactElement;
  showSuggested?: boolean;
  isOnAuthorPage?: boolean;
  knownAuthor?: Partial<SocialAuthor>;
  /** Reads the content above the posts again, too, when the list is pulled. */
  onRefresh?(): Promise<unknown>;
}

export const ESTIMATED_POST_HEIGHT = 240;
/** Room for the round button that lies over the end. */
const END = 96;

/** A row that scrolls out serves the next post that looks much like its own. */
export const postItemType = ({ media, repostOf }: SocialPost) =>
  repostOf ? 'repost' : (['words', 'picture'][media.length] ?? 'pictures');

/** An endless list of posts, of which only the visible ones are rendered. */
export function PostList(props: PostListProps) {
  const { query, queryKey, failed, empty, header, onRefresh } = props;
  const { showSuggested, isOnAuthorPage, knownAuthor } = props;
  const { bottom } = useAppSafeAreaInsets();
  const offset = useRef(0);
  const pull = usePull(() => Promise.all([refetchFromFirstPage(queryKey), onRefresh?.()]));
  const [name] = [JSON.stringify(queryKey)];

  // At the top of the list the posts are read again on the way back; further down the user keeps their place.
  useFocusEffect(
    useCallback(() => {
      if (offset.current > 0) return;
      void refetchFromFirstPage(JSON.parse(name) as unknown[]).catch(() => undefined);
    }, [name]),
  );

  const posts = flattenPages(query.data);
  return (
    <LegendList
      data={posts}
      extraData={knownAuthor}
      keyExtractor={({ id }) => id}
      getItemType={postItemType}
      estimatedItemSize={ESTIMATED_POST_HEIGHT}
      recycleItems
      renderItem={({ item }) => (
        <PostCard
          post={item}
          showSuggested={showSuggested}
          isOnAuthorPage={isOnAuthorPage}
          knownAuthor={knownAuthor}
        />
      )}
      ListHeaderComponent={header}
      ListEmptyComponent={
        <Loaded
          query={{ data: query.data && posts, error: query.error, refetch: query.refetch }}
          failed={failed}
          empty={empty}
        />
      }
      ListFooterComponent={<NextPage query={query} failed={failed} />}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      refreshControl={pull}
      // A post that was just written goes to the top, and moves nothing for a reader further down.
      maintainVisibleContentPosition={{
        data: true,
        shouldRestorePosition: () => offset.current > 0,
      }}
      onScroll={({ nativeEvent }) => {
        offset.current = nativeEvent.contentOffset.y;
      }}
      onEndReached={() => loadNextPage(query)}
      onEndReachedThreshold={1}
      style={styles.list}
      contentContainerStyle={{ paddingBottom: bottom + END }}
    />
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
