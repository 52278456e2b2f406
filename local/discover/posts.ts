import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import type { SqlValue, Store } from '@/local/store/database';
import { isoTime } from '@/local/api/isoTime';
import type { Follows } from './follows';
import { pageOf, type Picture, type Post, type Visibility } from './records';

const follows = (follower: string, followed: string) =>
  `EXISTS (SELECT 1 FROM follows WHERE follower = ${follower} AND followed = ${followed})`;
const ME = '(SELECT id FROM me)';
/** SQL: whether the viewer may see a row of `posts`. */
const isSeen = (post: string) => `(
  NOT EXISTS (SELECT 1 FROM hidden_posts WHERE post = ${post}.id AND viewer = 0) AND (
  ${post}.author = ${ME} OR ${post}.visibility = 'public'
  OR (${post}.visibility != 'private' AND ${follows(ME, `${post}.author`)}
    AND (${post}.visibility = 'fans' OR ${follows(`${post}.author`, ME)}))))`;

/** The posts that a viewer may see. A repost needs the right to see the first post, whose words it may repeat. */
const SEEN_POSTS = `
  WITH me (id) AS (VALUES (?))
  SELECT posts.*,
    (SELECT count(*) FROM post_likes WHERE post = posts.id) AS likes,
    (SELECT count(*) FROM post_comments WHERE post = posts.id) AS comments,
    (SELECT count(*) FROM posts AS other WHERE other.parent = posts.id OR other.root = posts.id) AS reposts,
    EXISTS (SELECT 1 FROM post_likes WHERE post = posts.id AND account = ${ME}) AS isLiked
  FROM posts LEFT JOIN posts AS root ON root.id = posts.root
  WHERE ${isSeen('posts')} AND (root.id IS NULL OR ${isSeen('root')})`;

/** SQL: leaves posts that the viewer has hidden out of lists, with their reposts; a link still opens them. */
const IS_WANTED = `NOT EXISTS (
  SELECT 1 FROM hidden_posts WHERE post IN (posts.id, posts.root) AND viewer = ${ME})`;

interface SeenPost extends Post {
  likes: number;
  comments: number;
  reposts: number;
  isLiked: 0 | 1;
}

export interface Draft {
  body: string;
  media?: readonly Picture[];
  visibility?: Visibility;
  repostOf?: Post;
  /** The same for each try of a request, so that it makes one post. */
  idempotencyKey?: string;
  createdAt?: number;
}

export type Posts = ReturnType<typeof createPosts>;

/** The posts of the feed. Viewers get only those that they may see, whatever they ask for. */
export function createPosts(store: Store, people: Follows) {
  const read = (viewer: Account, rest: string, ...params: SqlValue[]) =>
    store.all<SeenPost>(`${SEEN_POSTS} ${rest}`, viewer.id, ...params);
  const seen = (viewer: Account, id: number): SeenPost | undefined =>
    read(viewer, 'AND posts.id = ?', id)[0];

  const plain = (post: SeenPost, viewer: Account) => ({
    id: String(post.id),
    author: people.personOf(post.author, viewer),
    body: post.body,
    createdAt: isoTime(post.createdAt),
    visibility: post.visibility,
    likeCount: post.likes,
    commentCount: post.comments,
    repostCount: post.reposts,
    viewCount: post.views,
    media: JSON.parse(post.media) as Picture[],
    likedByMe: post.isLiked === 1,
  });
  type PostRecord = ReturnType<typeof plain> & { repostOf?: object };

  /** The reposted post; in a chain of reposts the nearest one, with the first inside. A deleted one has no author. */
  function originalOf({ parent, root }: Post, viewer: Account): object | undefined {
    if (parent === null || root === null) return undefined;
    const first = seen(viewer, root);
    const original = first
      ? plain(first, viewer)
      : { id: String(root), author: { userId: '' }, body: '', createdAt: isoTime(0), media: [] };
    const link = parent === root ? undefined : seen(viewer, parent);
    return link ? { ...plain(link, viewer), repostOf: original } : original;
  }
  const recordOf = (post: SeenPost, viewer: Account): PostRecord => ({
    ...plain(post, viewer),
    repostOf: originalOf(post, viewer),
  });
  const page = (
    viewer: Account,
    before: number,
    limit: number,
    rule: string,
    ...params: SqlValue[]
  ) =>
    pageOf(
      read(
        viewer,
        `AND ${IS_WANTED} AND ${rule} AND posts.id < ? ORDER BY posts.id DESC LIMIT ?`,
        ...params,
        before,
        limit + 1,
      ),
      limit,
      (post) => recordOf(post, viewer),
    );

  function find(viewer: Account, id: string): SeenPost {
    const post = /^\d{1,15}$/.test(id) ? seen(viewer, Number(id)) : undefined;
    if (!post) throw new Refusal(404, ['This post is not there any more', '这条帖子已不存在']);
    return post;
  }
  function findOwn(viewer: Account, id: string): SeenPost {
    const post = find(viewer, id);
    if (post.author !== viewer.id)
      throw new Refusal(403, ['This post is not yours', '这不是你的帖子']);
    return post;
  }

  return {
    find,
    findOwn,
    recordOf,
    isSeenBy: (viewer: Account, post: Post) => seen(viewer, post.id) !== undefined,

    global: (viewer: Account, before: number, limit: number) =>
      page(viewer, before, limit, "posts.visibility = 'public'"),
    following: (viewer: Account, before: number, limit: number) =>
      page(viewer, before, limit, `(posts.author = ${ME} OR ${follows(ME, 'posts.author')})`),
    of: (author: Account, viewer: Account, before: number, limit: number) =>
      page(viewer, before, limit, 'posts.author = ?', author.id),
    countOf: (author: Account, viewer: Account) =>
      store.get<{ count: number }>(
        `SELECT count(*) AS count FROM (${SEEN_POSTS} AND posts.author = ?)`,
        viewer.id,
        author.id,
      )?.count ?? 0,

    /** The post that an earlier request with the same key has made. */
    findPostByIdempotencyKey: (author: Account, idempotencyKey: string | undefined) =>
      idempotencyKey === undefined
        ? undefined
        : store.get<Post>(
            'SELECT * FROM posts WHERE author = ? AND press = ?',
            author.id,
            idempotencyKey,
          ),

    create(author: Account, draft: Draft): Post {
      const { body, media = [], visibility = 'public', repostOf, idempotencyKey = null } = draft;
      const { lastInsertRowid: id } = store.run(
        `INSERT INTO posts (author, body, media, visibility, parent, root, createdAt, press)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
        author.id,
        body,
        JSON.stringify(media),
        visibility,
        repostOf?.id ?? null,
        repostOf ? (repostOf.root ?? repostOf.id) : null,
        draft.createdAt ?? Date.now(),
        idempotencyKey,
      );
      return find(author, String(id));
    },
    keepReward: ({ id }: Post, reward: object) =>
      void store.run('UPDATE posts SET reward = ? WHERE id = ?', JSON.stringify(reward), id),
    setVisibility: ({ id }: Post, visibility: Visibility) =>
      void store.run('UPDATE posts SET visibility = ? WHERE id = ?', visibility, id),
    countView({ id, views }: Post) {
      store.run('UPDATE posts SET views = views + 1 WHERE id = ?', id);
      return views + 1;
    },
    /** Likes a post, or takes the like back; true when it is liked now. */
    toggleLike({ id }: Post, account: Account): boolean {
      const isNew =
        store.run('INSERT OR IGNORE INTO post_likes VALUES (?, ?)', id, account.id).changes > 0;
      if (!isNew)
        store.run('DELETE FROM post_likes WHERE post = ? AND account = ?', id, account.id);
      return isNew;
    },
    authorOf: (id: string) =>
      store.get<{ author: number }>('SELECT author FROM posts WHERE id = ?', id)?.author,
    /** Hides a post from one viewer, or from everybody if none is given. */
    hide: (id: string, viewer?: Account) =>
      void store.run('INSERT OR IGNORE INTO hidden_posts VALUES (?, ?)', id, viewer?.id ?? 0),
    /** Shows a post again that was hidden from everybody; viewers who hid it themselves still don't see it. */
    showAgain: (id: string) =>
      void store.run('DELETE FROM hidden_posts WHERE post = ? AND viewer = 0', id),
    remove({ id }: Post) {
      store.transaction(() => {
        store.run('DELETE FROM posts WHERE id = ?', id);
        for (const table of ['post_likes', 'post_comments', 'post_notices', 'hidden_posts']) {
          store.run(`DELETE FROM ${table} WHERE post = ?`, id);
        }
      });
    },
  };
}
