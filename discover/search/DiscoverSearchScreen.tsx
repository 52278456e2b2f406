import { LegendList } from '@legendapp/list/react-native';
import { useFocusEffect } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useCallback, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FollowUserRow } from '@/discover/people/DiscoverFollowListScreen';
import type { ListedUser } from '@/discover/people/followStates';
import { PostCard } from '@/discover/posts/PostCard';
import { ESTIMATED_POST_HEIGHT, postItemType } from '@/discover/posts/PostList';
import { useTexts } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import { myId } from '@/foundation/session/perAccount';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListGroup } from '@/foundation/ui/ListRow';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SearchField } from '@/foundation/ui/SearchField';
import {
  findAuthorsByName,
  searchUserQuery,
  searchPostsQuery,
  suggestedFollowsQuery,
} from './searchQueries';

/** Searches people and posts; without a search it suggests people to follow. */
export function DiscoverSearchScreen() {
  const t = useTexts();
  const [text, setText] = useState('');
  const [wanted, setWanted] = useState('');
  const { bottom } = useAppSafeAreaInsets();
  const change = (next: string) => {
    setText(next);
    if (next.trim() === '') setWanted('');
  };
  return (
    <ListPage title={t('discover.search')}>
      <View style={styles.field}>
        <SearchField
          autoFocus
          placeholder={t('discover.searchHint')}
          value={text}
          onChangeText={change}
          onSearch={() => {
            const next = text.trim();
            setWanted(next);
            // The same search may find newer posts.
            void queryClient.invalidateQueries({ queryKey: searchPostsQuery(next).queryKey });
          }}
        />
      </View>
      {wanted ? (
        <SearchResults wanted={wanted} />
      ) : (
        <ScrollView
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={{ paddingBottom: bottom + 24 }}
        >
          <SuggestedFollows />
        </ScrollView>
      )}
    </ListPage>
  );
}

function UserEntries({ people }: { people: readonly ListedUser[] }) {
  return (
    <ListGroup style={styles.people}>
      {people.map((person) => (
        <FollowUserRow key={person.userId} person={person} />
      ))}
    </ListGroup>
  );
}

function SuggestedFollows() {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { data = [], refetch } = useQuery(suggestedFollowsQuery(myId() ?? ''));
  useFocusEffect(useCallback(() => void refetch({ cancelRefetch: false }), [refetch]));
  return (
    <>
      <Text style={[common.sectionTitle, styles.title]}>{t('discover.suggestedFollows')}</Text>
      {data.length > 0 ? (
        <UserEntries people={data} />
      ) : (
        <Text style={common.emptySubtitle}>{t('discover.noSuggestions')}</Text>
      )}
    </>
  );
}

/** People and posts; many posts may match, so only those in sight are drawn. */
function SearchResults({ wanted }: { wanted: string }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { bottom } = useAppSafeAreaInsets();
  const { data: person, isPending } = useQuery(searchUserQuery(wanted));
  const { data, error, refetch } = useQuery(searchPostsQuery(wanted));
  const found = isPending ? undefined : data?.pages.flatMap(({ items }) => items);
  const authors = findAuthorsByName(wanted, found ?? []);
  const people =
    found && person
      ? [person, ...authors.filter(({ userId }) => userId !== person.userId)]
      : authors;
  return (
    <LegendList
      data={found ?? []}
      keyExtractor={({ id }) => id}
      getItemType={postItemType}
      estimatedItemSize={ESTIMATED_POST_HEIGHT}
      recycleItems
      renderItem={({ item }) => <PostCard post={item} />}
      ListHeaderComponent={
        <View>
          <Text style={[common.sectionTitle, styles.title]}>{t('discover.results')}</Text>
          {people.length > 0 && <UserEntries people={people} />}
        </View>
      }
      ListEmptyComponent={
        <Loaded
          query={{ data: found, error, refetch }}
          failed="discover.searchFailed"
          empty={
            people.length === 0 && <EmptyState drawing="search" title={t('discover.noResults')} />
          }
        />
      }
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      style={styles.results}
      contentContainerStyle={{ paddingBottom: bottom + 24 }}
    />
  );
}

const styles = StyleSheet.create({
  field: { paddingHorizontal: 16, paddingBottom: 4 },
  title: { paddingHorizontal: 16, paddingTop: 16, paddingBottom: 8 },
  people: { marginHorizontal: 16, marginBottom: 12 },
  results: { flex: 1 },
});
