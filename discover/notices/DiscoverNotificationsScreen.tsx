import { LegendList } from '@legendapp/list/react-native';
import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { flattenPages } from '@/discover/posts/cursorPagination';
import { refreshDiscoverUnreadCount } from '@/discover/discoverUnreadCount';
import {
  markNotificationsRead,
  type InteractionNotificationTab,
} from '@/foundation/api/social/notifications';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { SheetAction } from '@/foundation/ui/layers/SheetAction';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { loadNextPage, NextPage } from '@/foundation/ui/lists/NextPage';
import { usePull } from '@/foundation/ui/lists/usePull';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { NotificationRow } from './NotificationRow';
import { updateCachedNotifications, notificationsQuery } from './notificationsQuery';
import { openSystemMessages } from './openSystemMessages';

const TABS = [
  ['all', 'discover.all'],
  ['reply', 'discover.replies'],
  ['like', 'discover.likes'],
  ['follow', 'discover.followers'],
] as const;

async function markAllNotificationsRead(): Promise<void> {
  await markNotificationsRead({ all: true });
  updateCachedNotifications((notice) => ({ ...notice, read: true }));
  refreshDiscoverUnreadCount();
}

/** Notifications about comments, likes, reposts and new followers. */
export function DiscoverNotificationsScreen() {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { bottom } = useAppSafeAreaInsets();
  const [tab, setTab] = useState<InteractionNotificationTab>('all');
  const query = useInfiniteQuery({ ...notificationsQuery(tab), staleTime: 0 });
  const system = useAction(openSystemMessages, 'chatList.openFailed');
  const pull = usePull(() => query.refetch({ throwOnError: true }));
  const notices = flattenPages(query.data);

  // Once per visit: notifications that come while the page is open stay marked as new.
  const isMarked = useRef(false);
  const hasNew = !query.isFetching && notices.some(({ read }) => !read);
  useEffect(() => {
    if (!hasNew || isMarked.current) return;
    isMarked.current = true;
    void markAllNotificationsRead().catch((error: unknown) =>
      console.warn('[discover] not marked', error),
    );
  }, [hasNew]);

  return (
    <ListPage
      title={t('discover.notices')}
      right={
        <View style={styles.system}>
          <SheetAction
            isMain
            label={t('discover.system')}
            loading={system.isRunning}
            onPress={() => void system.run()}
          />
        </View>
      }
    >
      <View>
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={styles.tabs}
        >
          {TABS.map(([key, label]) => (
            <Tappable
              key={key}
              role="tab"
              aria-selected={key === tab}
              onPress={() => setTab(key)}
              style={[styles.tab, { backgroundColor: key === tab ? v9.brandSoft : v9.bgCard }]}
            >
              <Text
                {...SNUG_TEXT}
                style={[styles.label, { color: key === tab ? v9.brandDeep : v9.textSub }]}
              >
                {t(label)}
              </Text>
            </Tappable>
          ))}
        </ScrollView>
      </View>
      <LegendList
        key={tab}
        data={notices}
        keyExtractor={({ id }) => id}
        estimatedItemSize={102}
        renderItem={({ item }) => <NotificationRow notice={item} />}
        ListEmptyComponent={
          <Loaded
            query={{ data: query.data && notices, error: query.error, refetch: query.refetch }}
            failed="discover.loadNoticesFailed"
            empty={<EmptyState drawing="notices" title={t('discover.noNotices')} />}
          />
        }
        ListFooterComponent={<NextPage query={query} failed="discover.loadNoticesFailed" />}
        showsVerticalScrollIndicator={false}
        refreshControl={pull}
        onEndReached={() => loadNextPage(query)}
        style={styles.list}
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
      />
    </ListPage>
  );
}

const styles = StyleSheet.create({
  system: { paddingRight: 8 },
  tabs: { gap: 8, paddingHorizontal: 16, paddingVertical: 8 },
  tab: {
    height: 36,
    paddingHorizontal: 16,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { ...typography.base, fontWeight: '600' },
  list: { flex: 1 },
});
