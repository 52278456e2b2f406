import * as z from 'zod/mini';
import { id, maybeText, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { type PageOptions, MOST_A_PAGE, pageOf, socialPath } from './socialCalls';

export type SocialNewsKind = 'flash' | 'article';
const newsItem = z.object({
  id,
  kind: text,
  category: text,
  title: text,
  summary: maybeText,
  /** HTML of strangers: shown on a sealed page alone. */
  body: maybeText,
  sourceName: text,
  coverUrl: maybeText,
  publishedAt: text,
});
export type SocialNewsItem = z.infer<typeof newsItem>;

export const fetchSocialNews = (
  kind: SocialNewsKind,
  language: 'en' | 'zh',
  { cursor, signal }: PageOptions = {},
) =>
  api.get('/api/social/news', {
    read: pageOf(newsItem),
    query: { kind, limit: MOST_A_PAGE, language, cursor },
    signal,
    failed: kind === 'flash' ? 'discover.loadNewsFailed' : 'discover.loadArticlesFailed',
  });

export const fetchSocialNewsDetail = (newsId: string, signal?: AbortSignal) =>
  api.get(socialPath('news', newsId), { read: newsItem, signal, failed: 'discover.loadFailed' });
