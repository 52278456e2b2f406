/*
 * Keeps who follows whom, which accounts are official, and whether others may see a person's two
 * lists. The same table serves both lists: the kind of list picks the column that must match the
 * account and the column that names the other person. Callers ask `maySee` before they show a
 * count or a list, because `count` and `list` don't check privacy themselves.
 */
import type { Account, Accounts } from '@/local/accounts/accounts';
import type { Store } from '@/local/store/database';
import { pageOf } from './records';

export type ListKind = 'following' | 'followers';
export interface ListPrivacy {
  followingListVisibility: 'public' | 'self';
  followerListVisibility: 'public' | 'self';
}
/**
 * The stored form of `ListPrivacy`: the columns have shorter names than the fields that clients
 * get, and `privacyOf` translates.
 */
interface PrivacyRow {
  following: 'public' | 'self';
  followers: 'public' | 'self';
}

export type Follows = ReturnType<typeof createFollows>;

/** Follows between people, and who may see their lists. */
export function createFollows(store: Store, accounts: Accounts) {
  const isFollowing = (follower: number, followed: number) =>
    !!store.get('SELECT id FROM follows WHERE follower = ? AND followed = ?', follower, followed);
  // For 'followers' of account 7, `here` is `followed` and `there` is `follower`: it counts rows
  // with `followed = 7` and joins the account of each follower.
  const count = (kind: ListKind, account: number) => {
    const [here, there] =
      kind === 'following' ? ['follower', 'followed'] : ['followed', 'follower'];
    // Column names can't be bound as parameters, so they are written into the text, from the two
    // fixed pairs above. Deleted accounts are left out here as in `list`, so that number and list
    // agree.
    const sql = `SELECT count(*) AS count FROM follows JOIN accounts ON accounts.id = ${there}
                 WHERE ${here} = ? AND accounts.status != 'deleted'`;
    return store.get<{ count: number }>(sql, account)?.count ?? 0;
  };
  const privacyOf = ({ id }: Account): ListPrivacy => {
    const row = store.get<PrivacyRow>('SELECT * FROM follow_lists WHERE account = ?', id);
    // An account that has never chosen has no row, and both of its lists are public.
    const { following = 'public', followers = 'public' } = row ?? {};
    return { followingListVisibility: following, followerListVisibility: followers };
  };
  const isOfficial = (account: number) =>
    !!store.get('SELECT account FROM official_accounts WHERE account = ?', account);

  /** A person as shown beside their posts; `following` tells whether the viewer follows them. */
  const personOf = (id: number, viewer: Account) => {
    // A missing account gives empty strings and nulls instead of an error, so one lost person
    // doesn't spoil a whole page.
    const account = accounts.byId(id);
    return {
      userId: account?.imUserId ?? '',
      name: account?.name ?? '',
      profileImage: account?.profileImage ?? null,
      about: account?.description ?? null,
      isOfficial: isOfficial(id),
      following: isFollowing(viewer.id, id),
    };
  };

  return {
    isFollowing,
    count,
    privacyOf,
    personOf,

    maySee(kind: ListKind, owner: Account, viewer: Account) {
      const { followingListVisibility, followerListVisibility } = privacyOf(owner);
      const rule = kind === 'following' ? followingListVisibility : followerListVisibility;
      // Owners see their own lists whatever the rule says.
      return owner.id === viewer.id || rule === 'public';
    },

    setPrivacy(account: Account, changes: Partial<ListPrivacy>) {
      // The row is replaced as a whole, so the present values are read first and fill in what
      // `changes` omits. A key that is there with the value undefined would still overwrite.
      const next = { ...privacyOf(account), ...changes };
      store.run(
        'INSERT OR REPLACE INTO follow_lists VALUES (?, ?, ?)',
        account.id,
        next.followingListVisibility,
        next.followerListVisibility,
      );
      return next;
    },

    /** Follows or unfollows somebody; true when that changes something. */
    set: (follower: Account, followed: Account, isWanted: boolean) =>
      store.run(
        isWanted
          ? 'INSERT OR IGNORE INTO follows (follower, followed) VALUES (?, ?)'
          : 'DELETE FROM follows WHERE follower = ? AND followed = ?',
        follower.id,
        followed.id,
      ).changes > 0,

    list(kind: ListKind, owner: Account, viewer: Account, before: number, limit: number) {
      const [here, there] =
        kind === 'following' ? ['follower', 'followed'] : ['followed', 'follower'];
      // `id` is that of the follow, not of the person: it orders the list from the newest follow
      // and serves as the cursor. The extra row tells `pageOf` whether another page exists.
      const rows = store.all<{ id: number; person: number }>(
        `SELECT follows.id, ${there} AS person FROM follows JOIN accounts ON accounts.id = ${there}
         WHERE ${here} = ? AND follows.id < ? AND accounts.status != 'deleted'
         ORDER BY follows.id DESC LIMIT ?`,
        owner.id,
        before,
        limit + 1,
      );
      return pageOf(rows, limit, ({ person }) => personOf(person, viewer));
    },

    makeOfficial: (account: Account) =>
      void store.run('INSERT OR IGNORE INTO official_accounts VALUES (?)', account.id),
  };
}
