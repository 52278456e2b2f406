/*
 * Stores news items and reads them back, singly or in pages by kind and language. Both ways of
 * reading shape rows through `listed`, and only the single item carries the body, which keeps
 * pages small.
 */
import type { Store } from '@/local/store/database';
import { isoTime } from '@/local/api/isoTime';
import { pageOf } from './records';

export interface NewsDraft {
  kind: 'flash' | 'article';
  language: 'en' | 'zh';
  category: string;
  title: string;
  summary?: string;
  /** HTML, as editors send it. */
  body?: string;
  sourceName: string;
  coverUrl?: string;
  publishedAt?: number;
}
type NewsRow = Required<NewsDraft> & { id: number };

export type News = ReturnType<typeof createNews>;

/** News from editors: flashes and articles, in two languages. */
export function createNews(store: Store) {
  // Ids become strings and times go through `isoTime`; body and language are left out.
  const listed = ({
    id,
    kind,
    category,
    title,
    summary,
    sourceName,
    coverUrl,
    publishedAt,
  }: NewsRow) => ({
    id: String(id),
    kind,
    category,
    title,
    summary,
    sourceName,
    coverUrl,
    publishedAt: isoTime(publishedAt),
  });
  const find = (id: number) => {
    const row = store.get<NewsRow>('SELECT * FROM news WHERE id = ?', id);
    // Without a row there is nothing to spread, and the caller gets the empty result to answer
    // with.
    return row && { ...listed(row), body: row.body };
  };
  return {
    find,
    add(draft: NewsDraft) {
      const { lastInsertRowid } = store.run(
        `INSERT INTO news
           (kind, language, category, title, summary, body, sourceName, coverUrl, publishedAt)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
        draft.kind,
        draft.language,
        draft.category,
        draft.title,
        draft.summary ?? null,
        draft.body ?? null,
        draft.sourceName,
        draft.coverUrl ?? null,
        draft.publishedAt ?? Date.now(),
      );
      // Reads the new row back, so that defaults such as the time show in the answer.
      return find(lastInsertRowid);
    },
    // Ordered by id, not by `publishedAt`: an item added late with an old date still comes first.
    page(kind: string, language: string, before: number, limit: number) {
      const rows = store.all<NewsRow>(
        'SELECT * FROM news WHERE kind = ? AND language = ? AND id < ? ORDER BY id DESC LIMIT ?',
        kind,
        language,
        before,
        limit + 1,
      );
      return pageOf(rows, limit, listed);
    },
  };
}
