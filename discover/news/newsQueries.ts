import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import {
  fetchSocialNews,
  fetchSocialNewsDetail,
  type SocialNewsItem,
  type SocialNewsKind,
} from '@/foundation/api/social/news';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { cursorPagination } from '@/discover/posts/cursorPagination';

/** Each language has news of its own. */
export function useNewsQuery(kind: SocialNewsKind) {
  const locale = useStore(language);
  return infiniteQueryOptions({
    queryKey: ['social', 'news', kind, locale],
    queryFn: ({ pageParam, signal }) =>
      fetchSocialNews(kind, locale, { cursor: pageParam, signal }),
    ...cursorPagination,
  });
}

export const newsDetailQuery = (id: string) =>
  queryOptions({
    queryKey: ['social', 'newsItem', id],
    queryFn: ({ signal }) => fetchSocialNewsDetail(id, signal),
  });

/** The fields of an entry that its page shows until the whole is loaded. */
export const newsDetailParams = ({ id, ...item }: SocialNewsItem) => {
  const { title, sourceName, publishedAt, summary, category } = item;
  return { id, preview: { title, sourceName, publishedAt, summary, category } };
};
