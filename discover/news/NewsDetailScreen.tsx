import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { formatClock, formatDate } from '@/discover/posts/postFormats';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { timeZone } from '@/foundation/time/present';
import { LoadFailed } from '@/foundation/ui/page/Loaded';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { HtmlBody, TextSkeleton } from './HtmlBody';
import { newsDetailQuery } from './newsQueries';

type Link = ScreenProps<'NewsDetail'>['route']['params'];

/** The page of a news entry; the data from the list shows at once. */
export const NewsDetailScreen = ({ route }: ScreenProps<'NewsDetail'>) => (
  <NewsPage kind="flash" link={route.params} />
);
export const ArticleDetailScreen = ({ route }: ScreenProps<'ArticleDetail'>) => (
  <NewsPage kind="article" link={route.params} />
);

function NewsPage({ kind, link }: { kind: 'flash' | 'article'; link: Link }) {
  const t = useTexts();
  const zone = useStore(timeZone);
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const { bottom } = useAppSafeAreaInsets();
  const query = useQuery(newsDetailQuery(link.id));
  const item = query.data ?? link.preview;
  const body = query.data?.body;
  const isArticle = kind === 'article';
  const label = t(
    (query.data?.kind.trim().toLowerCase() || kind) === 'flash'
      ? 'discover.news'
      : 'discover.article',
  );
  const time = item?.publishedAt ?? '';
  const facts = isArticle
    ? [item?.sourceName, formatDate(time, zone), label]
    : [[formatDate(time, zone), formatClock(time, zone)].join(' ').trim(), item?.sourceName];
  return (
    <View style={common.pageWhite}>
      <ScreenHeader
        title={t(isArticle ? 'discover.article' : 'discover.news')}
        backgroundColor={theme.v9.bgCard}
        onBack={() => navigation.goBack()}
      />
      {query.error && !query.data ? (
        <LoadFailed query={query} failed="discover.loadFailed" />
      ) : (
        <ScrollView
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[styles.page, { paddingBottom: bottom + 32 }]}
        >
          {item?.title ? (
            <Text role="heading" style={[common.titleLg, styles.title]}>
              {item.title}
            </Text>
          ) : (
            <View style={[styles.bar, { backgroundColor: theme.v9.bgField }]} />
          )}
          <Text style={common.subText}>{facts.filter(Boolean).join(' · ')}</Text>
          {item?.summary && (isArticle || !body) && (
            <Text style={[common.bodyText, styles.summary, { color: theme.v9.textSub }]}>
              {item.summary}
            </Text>
          )}
          {body && <HtmlBody html={body} />}
          {query.isPending && <TextSkeleton lines={4} />}
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { gap: 10, paddingHorizontal: 20, paddingTop: 12 },
  title: { fontSize: 25, lineHeight: 33 },
  bar: { height: 28, borderRadius: 6 },
  summary: { ...typography.large, lineHeight: 25 },
});
