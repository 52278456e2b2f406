/*
 * Stores what others did that concerns an account, and gives it back as pages, an unread count and
 * read marks. Callers decide beforehand whether a block forbids the notification; here only a
 * person's own deeds are dropped. Likes and follows are replaced when they happen again, while
 * replies pile up. Pages fetch the quoted text and the actor when they are read, so they show the
 * present state.
 */
import type { Account } from '@/local/accounts/accounts';
import type { Store } from '@/local/store/database';
import { isoTime } from '@/local/api/isoTime';
import type { Follows } from './follows';
import { pageOf, snippetOf } from './records';

export type NotificationType = 'reply' | 'like' | 'follow';
interface NoticeRow {
  id: number;
  type: NotificationType;
  actor: number;
  post: number | null;
  /**
   * Not a column: `page` computes it from the comment or the post.
   */
  said: string | null;
  createdAt: number;
  isRead: 0 | 1;
}

/**
 * `owner` is the one to be told and `actor` the one who did it. A follow has neither post nor
 * comment.
 */
export interface Interaction {
  owner: number;
  type: NotificationType;
  actor: Account;
  post?: number;
  comment?: number;
  createdAt?: number;
}

/** Notifications about replies, likes and new followers. */
export function createNotifications(store: Store, people: Follows) {
  /** Removes the notification of a like or follow, so that doing it again and again leaves only one. */
  const forget = ({ owner, type, actor, post }: Interaction) =>
    void store.run(
      'DELETE FROM post_notices WHERE owner = ? AND type = ? AND actor = ? AND post IS ?',
      owner,
      type,
      actor.id,
      post ?? null,
    );
  return {
    forget,
    addNotification(happening: Interaction) {
      const { owner, type, actor, post = null, comment = null } = happening;
      if (owner === actor.id) return;
      // The old row goes first, so a repeated like comes back as one new, unread entry at the top.
      // For a follow the post is null, which `IS` in `forget` matches and `=` would not.
      if (type !== 'reply') forget(happening);
      store.run(
        `INSERT INTO post_notices (owner, type, actor, post, comment, createdAt)
         VALUES (?, ?, ?, ?, ?, ?)`,
        owner,
        type,
        actor.id,
        post,
        comment,
        happening.createdAt ?? Date.now(),
      );
    },
    unread: ({ id }: Account) =>
      store.get<{ count: number }>(
        'SELECT count(*) AS count FROM post_notices WHERE owner = ? AND isRead = 0',
        id,
      )?.count ?? 0,
    page(owner: Account, tab: 'all' | NotificationType, before: number, limit: number) {
      // With the tab 'like', `? IN ('all', type)` keeps only likes; with 'all' it holds for each
      // row. The left joins keep follows, which have no post, and `coalesce` prefers the comment's
      // words to those of the post.
      const rows = store.all<NoticeRow>(
        `SELECT notice.*, coalesce(post_comments.body, posts.body) AS said
         FROM post_notices AS notice
         LEFT JOIN posts ON posts.id = notice.post
         LEFT JOIN post_comments ON post_comments.id = notice.comment
         WHERE owner = ? AND ? IN ('all', type) AND notice.id < ?
         ORDER BY notice.id DESC LIMIT ?`,
        owner.id,
        tab,
        before,
        limit + 1,
      );
      return pageOf(rows, limit, ({ id, type, actor, post, said, createdAt, isRead }) => {
        // `following` describes the reader's tie to the actor, and goes beside the actor instead
        // of inside.
        const { following, ...person } = people.personOf(actor, owner);
        return {
          id: String(id),
          type,
          actor: person,
          postId: post === null ? null : String(post),
          bodySnippet: said ? snippetOf(said) : null,
          read: isRead === 1,
          following,
          createdAt: isoTime(createdAt),
        };
      });
    },
    markRead(owner: Account, ids: 'all' | readonly number[]) {
      if (ids === 'all') {
        store.run('UPDATE post_notices SET isRead = 1 WHERE owner = ?', owner.id);
        return;
      }
      for (const id of ids) {
        // The owner is part of the condition, so an id from somebody else's notifications changes
        // nothing.
        store.run('UPDATE post_notices SET isRead = 1 WHERE owner = ? AND id = ?', owner.id, id);
      }
    },
  };
}
