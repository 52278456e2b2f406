/*
 * Builds the parts of the social feature over one store and adds the operations that touch several
 * of them at once. A follow, like or comment is first written by the part that owns its rows, and
 * the outcome then decides whether a notification is added, taken back or left alone. New
 * notifications pass a block check here, so what a blocked person does may be stored without the
 * owner hearing of it. The parts are built in order of need: posts take follows, and comments take
 * both.
 */
import type { Account } from '@/local/accounts/accounts';
import type { LocalContext } from '@/local/service';
import { createComments } from './comments';
import { createFollows } from './follows';
import { createNews } from './news';
import { createNotifications, type Interaction } from './notifications';
import { createPosts } from './posts';
import type { Post } from './records';

export type Discover = ReturnType<typeof createDiscover>;

/** Posts, comments, likes and follows, with notifications for the people concerned. */
export function createDiscover({
  store,
  accounts,
  im,
}: Pick<LocalContext, 'store' | 'accounts' | 'im'>) {
  const follows = createFollows(store, accounts);
  const posts = createPosts(store, follows);
  const comments = createComments(store, accounts, follows, posts);
  const notices = createNotifications(store, follows);
  // An owner whose account is not found counts as having blocked nobody.
  const hasBlocked = (owner: number, other: Account) => {
    const known = accounts.byId(owner);
    return !!known && im.people.hasBlocked(known.imUserId, other.imUserId);
  };
  const notifyUnlessBlocked = (happening: Interaction) => {
    if (!hasBlocked(happening.owner, happening.actor)) notices.addNotification(happening);
  };

  return {
    hasBlocked,
    follows,
    posts,
    comments,
    notices,
    news: createNews(store),

    follow(follower: Account, followed: Account, isWanted: boolean, createdAt?: number) {
      const isChanged = follows.set(follower, followed, isWanted);
      const happening = { owner: followed.id, type: 'follow', actor: follower, createdAt } as const;
      // Unfollowing clears the notification even if no follow was there. A repeated follow changes
      // nothing, so it must not bring a second notification.
      if (!isWanted) notices.forget(happening);
      else if (isChanged) notifyUnlessBlocked(happening);
    },
    like(post: Post, account: Account, createdAt?: number): boolean {
      const isLiked = posts.toggleLike(post, account);
      const { author: owner, id } = post;
      // The post belongs to the match in `forget`: without it, taking back a like would not find
      // the notification.
      const happening = { owner, type: 'like', actor: account, post: id, createdAt } as const;
      if (isLiked) notifyUnlessBlocked(happening);
      else notices.forget(happening);
      return isLiked;
    },
    /** Adds a comment; notifies the author of the post, and whoever began the thread if they may still see the post. */
    comment(post: Post, author: Account, body: string, parent?: number, createdAt?: number) {
      const comment = comments.add(post, author, body, parent, createdAt);
      const first = accounts.byId(comments.threadOf(comment)?.author ?? 0);
      // A set, so that an author who also began the thread hears of the comment once.
      const owners = new Set([post.author]);
      if (first && posts.isSeenBy(first, post)) owners.add(first.id);
      for (const owner of owners) {
        const about = { post: post.id, comment: comment.id, createdAt };
        notifyUnlessBlocked({ owner, type: 'reply', actor: author, ...about });
      }
      return comment;
    },
    /** Deletes an account's posts, likes, follows and notifications; its comments on others' posts stay. */
    forget({ id }: Account) {
      store.transaction(() => {
        // Goes through `posts.remove`, which also clears the likes, comments and notifications of
        // each post. It opens a transaction of its own, so `store.transaction` has to bear
        // nesting.
        for (const post of store.all<Post>('SELECT * FROM posts WHERE author = ?', id)) {
          posts.remove(post);
        }
        store.run('DELETE FROM follows WHERE follower = ? OR followed = ?', id, id);
        store.run('DELETE FROM post_likes WHERE account = ?', id);
        store.run('DELETE FROM post_notices WHERE owner = ? OR actor = ?', id, id);
      });
    },
  };
}
