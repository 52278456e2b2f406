import type { Migration } from '@/local/store/database';

/** The columns named `press` have the idempotency key of the request that made the row. */
export const discoverMigrations: Migration[] = [
  {
    name: 'posts',
    sql: `
      CREATE TABLE posts (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        author INTEGER NOT NULL,
        body TEXT NOT NULL,
        media TEXT NOT NULL,
        visibility TEXT NOT NULL,
        parent INTEGER,
        root INTEGER,
        createdAt INTEGER NOT NULL,
        views INTEGER NOT NULL DEFAULT 0,
        press TEXT,
        reward TEXT,
        UNIQUE (author, press)
      );
      CREATE INDEX posts_by_author ON posts (author, id);
      CREATE INDEX posts_by_parent ON posts (parent);
      CREATE INDEX posts_by_root ON posts (root);
      CREATE TABLE post_likes (
        post INTEGER NOT NULL, account INTEGER NOT NULL, PRIMARY KEY (post, account)
      ) WITHOUT ROWID;
      CREATE TABLE post_comments (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        post INTEGER NOT NULL, author INTEGER NOT NULL, parent INTEGER,
        body TEXT NOT NULL, createdAt INTEGER NOT NULL
      );
      CREATE INDEX post_comments_by_post ON post_comments (post, id);
      CREATE INDEX post_comments_by_author ON post_comments (author, id);
      CREATE TABLE follows (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        follower INTEGER NOT NULL, followed INTEGER NOT NULL, UNIQUE (follower, followed)
      );
      CREATE INDEX follows_by_followed ON follows (followed, id);
      CREATE TABLE follow_lists (account INTEGER PRIMARY KEY, following TEXT NOT NULL, followers TEXT NOT NULL);
      CREATE TABLE official_accounts (account INTEGER PRIMARY KEY);
      CREATE TABLE post_notices (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        owner INTEGER NOT NULL, type TEXT NOT NULL, actor INTEGER NOT NULL,
        post INTEGER, comment INTEGER, createdAt INTEGER NOT NULL, isRead INTEGER NOT NULL DEFAULT 0
      );
      CREATE INDEX post_notices_by_owner ON post_notices (owner, id);
      CREATE INDEX post_notices_by_post ON post_notices (post);
      CREATE TABLE news (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        kind TEXT NOT NULL, language TEXT NOT NULL, category TEXT NOT NULL, title TEXT NOT NULL,
        summary TEXT, body TEXT, sourceName TEXT NOT NULL, coverUrl TEXT, publishedAt INTEGER NOT NULL
      );
      CREATE INDEX news_by_kind ON news (kind, language, id);
    `,
  },
  {
    name: 'posts that somebody or everybody no longer sees',
    sql: `
      CREATE TABLE hidden_posts (
        post INTEGER NOT NULL, viewer INTEGER NOT NULL, PRIMARY KEY (post, viewer)
      ) WITHOUT ROWID;
    `,
  },
  {
    name: 'comments know the press that sent them',
    sql: `
      ALTER TABLE post_comments ADD COLUMN press TEXT;
      CREATE UNIQUE INDEX post_comments_by_press ON post_comments (author, press);
    `,
  },
];

export type Visibility = 'public' | 'mutual_follow' | 'fans' | 'private';

export interface Picture {
  url: string;
  width?: number;
  height?: number;
  mime?: string;
  bytes?: number;
}

export interface Post {
  id: number;
  author: number;
  body: string;
  /** JSON: its pictures in their order. */
  media: string;
  visibility: Visibility;
  /** The reposted post, and the first one of its chain; both may be deleted. */
  parent: number | null;
  root: number | null;
  createdAt: number;
  views: number;
  /** JSON: the reward for the post, kept for an app that asks again after a lost answer. */
  reward: string | null;
}

export interface Comment {
  id: number;
  post: number;
  author: number;
  /** The comment at the head of its thread. */
  parent: number | null;
  body: string;
  createdAt: number;
}

/** Makes a page of `rows`, which have one more than `limit` where there is a next page. */
export function pageOf<Row extends { id: number }, Item>(
  rows: readonly Row[],
  limit: number,
  itemOf: (row: Row) => Item,
) {
  const shown = rows.slice(0, limit);
  const nextCursor = rows.length > limit ? String(shown.at(-1)?.id) : null;
  return { items: shown.map(itemOf), nextCursor };
}

const SNIPPET = 120;
export const snippetOf = (text: string) => [...text].slice(0, SNIPPET).join('');
