import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { UnderlineTabs } from '@/discover/home/UnderlineTabs';
import { flattenPages } from '@/discover/posts/cursorPagination';
import { userPostsQuery } from '@/discover/posts/postQueries';
import { PostList } from '@/discover/posts/PostList';
import { displayNameOf } from '@/discover/posts/postFormats';
import { socialProfileQuery } from '@/foundation/api/social/people';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { useAuth } from '@/foundation/session/AuthProvider';
import { isMe } from '@/foundation/session/perAccount';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { PostActionSheet } from '@/foundation/ui/layers/ActionSheet';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { Tappable } from '@/foundation/ui/Tappable';
import { presentAuthor, useUserDetails } from './useUserDetails';
import { SocialProfileHeader } from './SocialProfileHeader';
import { reportUser } from './reportTarget';
import { UserReplies } from './UserReplies';

type Tab = 'posts' | 'replies';

/** A person's posts and replies. On their own page users can delete posts or change who sees them. */
export function DiscoverProfileScreen({ route }: ScreenProps<'DiscoverProfile'>) {
  const t = useTexts();
  const { auth } = useAuth();
  const id = route.params?.id ?? auth?.im.userId ?? '';
  const { theme } = useAppTheme();
  const navigation = useNavigation();
  const [tab, setTab] = useState<Tab>('posts');
  const [isAsking, setAsking] = useState(false);

  const posts = userPostsQuery(id);
  const query = useInfiniteQuery(posts);
  const profile = useQuery(socialProfileQuery(id));
  const { refetch: readProfile } = profile;
  // Read again on the way back: follows and posts may have changed.
  useFocusEffect(useCallback(() => void readProfile({ cancelRefetch: false }), [readProfile]));
  const person = useUserDetails(id);
  const isOwn = isMe(id);
  const known = query.data?.pages[0]?.items[0]?.author;
  const name = displayNameOf(person?.name?.trim() || route.params?.name || known?.name, id);

  const knownAuthor = {
    ...presentAuthor(person),
    ...(profile.data && { following: profile.data.following }),
  };

  const head = (
    <>
      <SocialProfileHeader
        userId={id}
        name={name}
        isOwn={isOwn}
        isOfficial={known?.isOfficial}
        profileImage={person?.profileImage ?? route.params?.profileImage ?? known?.profileImage}
        region={person?.region}
        vornaId={person && (person.vornaId ?? null)}
        about={person?.description}
        shownPosts={flattenPages(query.data).length}
        profile={profile.data}
      />
      <View style={[styles.tabs, { borderColor: theme.v9.divider }]}>
        <UnderlineTabs
          isWide
          active={tab}
          onChange={setTab}
          tabs={[
            { key: 'posts', label: t('discover.posts') },
            { key: 'replies', label: t('discover.replies') },
          ]}
        />
      </View>
    </>
  );
  return (
    <View style={commonStylesFor(theme).pageWhite}>
      <ScreenHeader
        title={name}
        backgroundColor={theme.v9.bgCard}
        onBack={() => navigation.goBack()}
        right={
          isOwn ? undefined : (
            <Tappable
              aria-label={t('discover.moreActions')}
              onPress={() => setAsking(true)}
              style={styles.tool}
            >
              <Icon name="ellipsis-horizontal" color={theme.v9.textTitle} />
            </Tappable>
          )
        }
      />
      {tab === 'posts' ? (
        <PostList
          isOnAuthorPage
          knownAuthor={knownAuthor}
          query={query}
          queryKey={posts.queryKey}
          header={head}
          failed="discover.loadProfileFailed"
          empty={<EmptyState drawing="moments" title={t('discover.noOwnPosts')} />}
          onRefresh={() => profile.refetch({ throwOnError: true })}
        />
      ) : (
        <UserReplies userId={id} header={head} />
      )}
      <PostActionSheet
        visible={isAsking}
        title={t('discover.profileOptions')}
        cancelLabel={t('common.cancel')}
        actions={[
          {
            key: 'report-user',
            label: t('discover.reportUser'),
            icon: 'flag-outline',
            destructive: true,
            onPress: () => void reportUser(id),
          },
        ]}
        onClose={() => setAsking(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  tool: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  tabs: { borderBottomWidth: StyleSheet.hairlineWidth },
});
