/*
 * Keeps comments in the table post_comments and shapes them for the API. Rows are written by add
 * and turned into answers by recordOf or by. A key against repeated requests is stored apart from
 * add, so a caller has to look for the key, add the comment and then store the key, in this order.
 */
import type { Account, Accounts } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import type { Store } from '@/local/store/database';
import { isoTime } from '@/local/api/isoTime';
import type { Follows } from './follows';
import type { Posts } from './posts';
import { pageOf, snippetOf, type Comment, type Post } from './records';

/** Comments on posts, in threads of two levels. */
export function createComments(store: Store, accounts: Accounts, people: Follows, posts: Posts) {
  // Takes null, so that the parent of a first-level comment can be passed as it is.
  const find = (id: number | null) =>
    id === null ? undefined : store.get<Comment>('SELECT * FROM post_comments WHERE id = ?', id);
  const countOf = ({ id }: Post) =>
    store.get<{ count: number }>('SELECT count(*) AS count FROM post_comments WHERE post = ?', id)
      ?.count ?? 0;
  const recordOf = ({ id, body, parent, author, createdAt }: Comment) => {
    // Where no account is found, the id becomes an empty text, and name and picture stay
    // undefined.
    const { imUserId = '', name, profileImage } = accounts.byId(author) ?? {};
    return {
      id: String(id),
      body,
      parentId: parent === null ? null : String(parent),
      authorUserId: imUserId,
      author: { userId: imUserId, name, profileImage },
      createdAt: isoTime(createdAt),
    };
  };

  return {
    countOf,
    recordOf,
    // Pages count from 1, oldest comments first: page 3 with a limit of 20 skips 40. The total
    // covers the whole post.
    page(post: Post, page: number, limit: number) {
      const rows = store.all<Comment>(
        'SELECT * FROM post_comments WHERE post = ? ORDER BY id LIMIT ? OFFSET ?',
        post.id,
        limit,
        (page - 1) * limit,
      );
      return { items: rows.map(recordOf), page, limit, total: countOf(post) };
    },

    /** `parent` is the comment that it answers; an answer to an answer joins the same thread. */
    add(
      post: Post,
      author: Account,
      body: string,
      parent?: number,
      createdAt = Date.now(),
    ): Comment {
      const answered = find(parent ?? null);
      // An unknown parent leaves answered undefined, which differs from any post id, so it is
      // refused just like a comment on another post.
      if (parent !== undefined && answered?.post !== post.id) {
        throw new Refusal(404, ['This comment is not there any more', '这条评论已不存在']);
      }
      // This keeps threads at two levels: if 8 answers 7, its parent is 7; if 9 then answers 8,
      // its parent is 7 as well.
      const { lastInsertRowid: id } = store.run(
        'INSERT INTO post_comments (post, author, parent, body, createdAt) VALUES (?, ?, ?, ?, ?)',
        post.id,
        author.id,
        answered ? (answered.parent ?? answered.id) : null,
        body,
        createdAt,
      );
      const comment = find(id);
      if (!comment) throw new Error('The new comment was not kept');
      return comment;
    },
    // Gives the first comment of the thread, not the answer that was replied to; undefined for a
    // comment that starts one.
    threadOf: ({ parent }: Comment) => find(parent),
    /** The comment that an earlier request with the same key has made. */
    findCommentByIdempotencyKey: (author: Account, idempotencyKey: string | undefined) =>
      idempotencyKey === undefined
        ? undefined
        : store.get<Comment>(
            'SELECT * FROM post_comments WHERE author = ? AND press = ?',
            author.id,
            idempotencyKey,
          ),
    // Looked up together with the author, so equal keys of two people don't meet.
    storeIdempotencyKey: ({ id }: Comment, idempotencyKey: string) =>
      void store.run('UPDATE post_comments SET press = ? WHERE id = ?', idempotencyKey, id),

    /** The author's comments on posts that the viewer may see. */
    by(author: Account, viewer: Account, before: number, limit: number) {
      // One row more than asked for shows whether anything follows. The row with the id "before"
      // is itself left out.
      const rows = store.all<Comment>(
        'SELECT * FROM post_comments WHERE author = ? AND id < ? ORDER BY id DESC LIMIT ?',
        author.id,
        before,
        limit + 1,
      );
      const { items, nextCursor } = pageOf(rows, limit, (comment) => {
        const post = store.get<Post>('SELECT * FROM posts WHERE id = ?', comment.post);
        // An empty list is removed by flat() below, so a page can hold fewer items than the limit.
        if (!post || !posts.isSeenBy(viewer, post)) return [];
        // The parent is the start of the thread, so replyTo names whoever began it.
        const answered = find(comment.parent);
        const writer = people.personOf(post.author, viewer);
        return [
          {
            id: String(comment.id),
            body: comment.body,
            createdAt: isoTime(comment.createdAt),
            postId: String(post.id),
            replyTo: answered ? people.personOf(answered.author, viewer) : null,
            post: { author: { name: writer.name }, bodySnippet: snippetOf(post.body) },
          },
        ];
      });
      return { items: items.flat(), nextCursor };
    },
  };
}
