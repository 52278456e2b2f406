import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { squareFeed } from '@/discover/posts/postCache';
import { feedQuery } from '@/discover/posts/postQueries';
import { PostList } from '@/discover/posts/PostList';
import { discoverUnreadQuery, refreshDiscoverUnreadCount } from '@/discover/discoverUnreadCount';
import type { SocialFeedKind } from '@/foundation/api/social/posts';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors } from '@/foundation/theme/tokens';
import { Badge } from '@/foundation/ui/Badge';
import { Icon } from '@/foundation/ui/Icon';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Tappable } from '@/foundation/ui/Tappable';
import { UnderlineTabs } from './UnderlineTabs';

/** The posts of all people or of those that the user follows, with the notifications and the button to write a post. */
export function PostSquare() {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const navigation = useNavigation();
  const kind = useStore(squareFeed);
  useFocusEffect(useCallback(() => refreshDiscoverUnreadCount(), []));
  return (
    <View style={styles.fill}>
      <View style={[styles.row, { borderColor: v9.divider }]}>
        <UnderlineTabs
          active={kind}
          onChange={squareFeed.set}
          tabs={[
            { key: 'following', label: t('discover.following') },
            { key: 'global', label: t('discover.popular') },
          ]}
        />
        <NotificationsBell />
      </View>
      {/* Before the posts in the order of a screen reader. */}
      <Tappable
        aria-label={t('discover.compose')}
        onPress={() => navigation.navigate('ComposePost')}
        style={[styles.write, { backgroundColor: v9.brand, shadowColor: v9.brand }]}
      >
        <Icon name="add" size={30} color={fixedColors.white} />
      </Tappable>
      <PostFeed key={kind} kind={kind} onExplore={() => squareFeed.set('global')} />
    </View>
  );
}

function PostFeed({ kind, onExplore }: { kind: SocialFeedKind; onExplore(): void }) {
  const t = useTexts();
  const feed = feedQuery(kind);
  const query = useInfiniteQuery(feed);
  const nobody = (
    <EmptyState
      drawing="moments"
      title={t('discover.noFollowing')}
      subtitle={t('discover.noFollowingHint')}
      action={{ label: t('discover.goToSquare'), onPress: onExplore }}
    />
  );
  return (
    <PostList
      query={query}
      queryKey={feed.queryKey}
      failed="discover.loadPostsFailed"
      showSuggested={kind === 'global'}
      empty={
        kind === 'following' ? (
          nobody
        ) : (
          <EmptyState drawing="moments" title={t('discover.noPosts')} />
        )
      }
    />
  );
}

function NotificationsBell() {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const navigation = useNavigation();
  const { data: count = 0 } = useQuery(discoverUnreadQuery);
  return (
    <Tappable
      aria-label={count > 0 ? t('discover.noticesUnread', { count }) : t('discover.notices')}
      onPress={() => navigation.navigate('DiscoverNotifications')}
      style={styles.bell}
    >
      <Icon name="notifications-outline" color={v9.textTitle} />
      {count > 0 && (
        <View style={styles.badge}>
          <Badge value={count > 99 ? '99+' : String(count)} />
        </View>
      )}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  row: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingLeft: 16,
    paddingRight: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  bell: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  // The longest count ends before the screen does.
  badge: { position: 'absolute', top: 2, left: 16 },
  write: {
    position: 'absolute',
    zIndex: 1,
    right: 20,
    bottom: 20,
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    shadowOffset: { width: 0, height: 6 },
    shadowOpacity: 0.32,
    shadowRadius: 12,
    elevation: 6,
  },
});
