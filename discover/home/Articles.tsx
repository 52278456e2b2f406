import { useNavigation } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { newsDetailParams } from '@/discover/news/newsQueries';
import type { SocialNewsItem } from '@/foundation/api/social/news';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { RemoteImage } from '@/foundation/ui/RemoteImage';
import { NewsList } from './NewsList';

/** The list of articles; the newest one is larger. */
export function Articles() {
  return (
    <NewsList
      kind="article"
      failed="discover.loadArticlesFailed"
      nothing="discover.noArticles"
      renderRow={(item, { isFirst }) =>
        isFirst ? <FeaturedArticle item={item} /> : <ArticleRow item={item} />
      }
    />
  );
}

function ArticleThumb({ item, isSmall }: { item: SocialNewsItem; isSmall?: boolean }) {
  const frame = isSmall ? styles.thumbnail : styles.picture;
  return item.coverUrl ? (
    <RemoteImage aria-hidden source={item.coverUrl} contentFit="cover" style={frame} />
  ) : (
    <LinearGradient colors={['#C9D8EA', '#8FA8C4']} style={frame} />
  );
}

function FeaturedArticle({ item }: { item: SocialNewsItem }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  return (
    <Tappable
      feedback="highlight"
      onPress={() => navigation.navigate('ArticleDetail', newsDetailParams(item))}
      style={[common.cardFlat, styles.space]}
    >
      <ArticleThumb item={item} />
      <View style={styles.words}>
        <Text
          style={[styles.badge, { color: theme.v9.brandDeep, backgroundColor: theme.v9.brandSoft }]}
        >
          {t('discover.featured')}
        </Text>
        <Text style={common.titleMd}>{item.title}</Text>
        <Text style={common.subText}>{item.sourceName}</Text>
      </View>
    </Tappable>
  );
}

function ArticleRow({ item }: { item: SocialNewsItem }) {
  const common = commonStylesFor(useAppTheme().theme);
  const navigation = useNavigation();
  return (
    <Tappable
      feedback="highlight"
      onPress={() => navigation.navigate('ArticleDetail', newsDetailParams(item))}
      style={[common.cardFlat, styles.space, styles.row]}
    >
      <View style={styles.title}>
        <Text numberOfLines={2} style={common.rowTitleMedium}>
          {item.title}
        </Text>
        <Text numberOfLines={1} style={common.subText}>
          {item.sourceName}
        </Text>
      </View>
      <ArticleThumb isSmall item={item} />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  space: { marginBottom: 12 },
  picture: { width: '100%', height: 180 },
  thumbnail: { width: 92, height: 72, borderRadius: 10 },
  words: { padding: 16, gap: 8 },
  badge: {
    alignSelf: 'flex-start',
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 6,
    overflow: 'hidden',
    ...typography.caption,
    fontWeight: '700',
  },
  row: { flexDirection: 'row', gap: 12, padding: 14 },
  title: { flex: 1, justifyContent: 'space-between', gap: 8 },
});
