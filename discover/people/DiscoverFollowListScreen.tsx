import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { infiniteQueryOptions, useInfiniteQuery } from '@tanstack/react-query';
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { UnderlineTabs } from '@/discover/home/UnderlineTabs';
import { cursorPagination } from '@/discover/posts/cursorPagination';
import { displayNameOf } from '@/discover/posts/postFormats';
import { shortId } from '@/foundation/people/shortId';
import {
  fetchSocialFollowers,
  fetchSocialFollowing,
  type SocialFollowUser,
} from '@/foundation/api/social/people';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { isMe } from '@/foundation/session/perAccount';
import { CardList } from '@/foundation/ui/lists/CardList';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { loadNextPage, NextPage } from '@/foundation/ui/lists/NextPage';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { UserRow } from '@/foundation/ui/people/UserRow';
import { FollowButton } from './FollowButton';
import { USER_LIST_KEYS, type ListedUser } from './followStates';

type Tab = 'following' | 'followers';

const followListQuery = (tab: Tab, userId: string) =>
  infiniteQueryOptions({
    queryKey: [...USER_LIST_KEYS.lists, tab, userId],
    queryFn: ({ pageParam: cursor, signal }) =>
      (tab === 'following' ? fetchSocialFollowing : fetchSocialFollowers)(userId, {
        cursor,
        signal,
      }),
    ...cursorPagination,
  });

/** The people that a user follows, and their followers. */
export function DiscoverFollowListScreen({ route }: ScreenProps<'DiscoverFollowList'>) {
  const t = useTexts();
  const { id, tab: first = 'following' } = route.params;
  const [tab, setTab] = useState<Tab>(first);
  const labels = { following: t('discover.following'), followers: t('discover.followers') };
  return (
    <ListPage title={labels[tab]}>
      <View style={styles.tabs}>
        <UnderlineTabs
          isWide
          active={tab}
          onChange={setTab}
          tabs={[
            { key: 'following', label: labels.following },
            { key: 'followers', label: labels.followers },
          ]}
        />
      </View>
      <FollowUserList key={tab} tab={tab} userId={id} />
    </ListPage>
  );
}

function FollowUserList({ tab, userId }: { tab: Tab; userId: string }) {
  const t = useTexts();
  const query = useInfiniteQuery(followListQuery(tab, userId));
  const { refetch } = query;
  useFocusEffect(useCallback(() => void refetch({ cancelRefetch: false }), [refetch]));
  const people = new Map<string, SocialFollowUser>();
  for (const { items } of query.data?.pages ?? []) {
    for (const person of items) people.set(person.userId, person);
  }
  const rows = [...people.values()];
  return (
    <CardList
      rows={rows}
      keyOf={(person) => person.userId}
      renderRow={(person) => <FollowUserRow key={person.userId} person={person} />}
      empty={
        <Loaded
          query={{ data: query.data && rows, error: query.error, refetch }}
          failed="discover.loadListFailed"
          empty={
            <EmptyState
              drawing="people"
              title={t(tab === 'following' ? 'discover.followingNobody' : 'discover.noFollowers')}
            />
          }
        />
      }
      onRefresh={() => refetch({ throwOnError: true })}
      footer={<NextPage query={query} failed="discover.loadListFailed" />}
      onEndReached={() => loadNextPage(query)}
    />
  );
}

/** A person in a list, with a link to their page and a button to follow them. */
export function FollowUserRow({ person }: { person: ListedUser }) {
  const navigation = useNavigation();
  const { userId, profileImage, about, following } = person;
  const name = displayNameOf(person.name, userId);
  return (
    <UserRow
      user={{
        userID: userId,
        name,
        avatar: profileImage ?? undefined,
        about: about?.trim() || `@${shortId(userId)}`,
      }}
      right={!isMe(userId) && <FollowButton isEager userId={userId} isFollowing={following} />}
      onPress={() => navigation.navigate('DiscoverProfile', { id: userId, name, profileImage })}
    />
  );
}

const styles = StyleSheet.create({ tabs: { paddingHorizontal: 16, paddingBottom: 12 } });
