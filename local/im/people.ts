/*
 * Keeps in the database what people are to each other and tells their phones when it changes.
 * Names, pictures and descriptions come from the accounts; settings, friendships, applications and
 * blocks have tables here. A method that changes a list writes its rows and then calls `touch`,
 * which stores a new revision for that list and arranges an event for the person's phones. A phone
 * that was away gives the last revision it knew to `changedSince` and gets the same events for the
 * lists with a higher one. Events carry whole lists, so a phone can replace what it has.
 */
import type { Account, Accounts } from '@/local/accounts/accounts';
import type { Store } from '@/local/store/database';
import type { FriendApplicationList } from '@/platform/im/chat.types';
import {
  TYPES,
  type AllowType,
  type FriendRelation,
  type ReceiveOption,
} from '@/platform/im/constants';
import type { Friend, FriendCheck, ProfileCustomField, UserProfile } from '@/platform/im/models';
import type { ServiceCalls } from '@/platform/im/protocol';
import { refuse } from './imError';
import type { Journal } from './journal';
import type { Lines } from './lines';

/**
 * This user gets its profile from a constant below, without an account.
 */
export const SYSTEM_USER = 'administrator';

/**
 * One row for each person, made by `settingsOf` when it is first needed. `customFields` is a JSON
 * list of keys and values. The four revisions must be named after the values of `Changed`, because
 * `touch` builds the column name from them.
 */
interface PersonRow {
  user: string;
  allowType: AllowType;
  customFields: string;
  receiveOption: ReceiveOption;
  profileRev: number;
  friendsRev: number;
  applicationsRev: number;
  blockedRev: number;
}

/**
 * An application has a direction: from A to B is another row than from B to A. `isRead` is about
 * the target and `isHiddenFromApplicant` about the applicant; both hold 0 or 1.
 */
interface ApplicationRow {
  applicant: string;
  target: string;
  wording: string;
  remark: string;
  time: number;
  isRead: number;
  isHiddenFromApplicant: number;
}

export type FriendRequestOutcome = 'added' | 'requested' | 'alreadyFriends';
/**
 * These words become part of an SQL statement in `touch`, so they must stay fixed names and never
 * come from a request.
 */
type Changed = 'profile' | 'friends' | 'applications' | 'blocked';

/** Profiles, friendships and blocklists: what people are to each other. */
export function createPeople(store: Store, accounts: Accounts, journal: Journal, lines: Lines) {
  // Reading can write: a person without a row gets one with the defaults of the table. The second
  // call then finds it, so this goes only one level deep.
  const settingsOf = (user: string): PersonRow => {
    const row = store.get<PersonRow>('SELECT * FROM im_people WHERE user = ?', user);
    if (row) return row;
    store.run('INSERT INTO im_people (user) VALUES (?)', user);
    return settingsOf(user);
  };
  /** Marks a list as changed, so that a phone that is away hears of it later, and tells one that is here. */
  const touch = (user: string, what: Changed) => {
    // Makes sure of the row, as an update without one would change nothing and lose the revision.
    settingsOf(user);
    store.run(`UPDATE im_people SET ${what}Rev = ? WHERE user = ?`, journal.next(), user);
    // The list is read when the callback runs and not when `touch` is called, so the event shows
    // what is stored by then.
    journal.afterwards(() => lines.tell(user, () => eventOf(user, what)));
  };

  // `ALLOW_TYPE_DENY_ANY` makes `requestFriend` refuse requests to this user.
  const systemProfile: UserProfile = {
    userID: SYSTEM_USER,
    nick: 'Vorna',
    avatar: '',
    selfSignature: '',
    allowType: TYPES.ALLOW_TYPE_DENY_ANY,
    profileCustomField: [],
  };
  const profileOf = (user: string): UserProfile | undefined => {
    if (user === SYSTEM_USER) return systemProfile;
    const account = accounts.byImUserId(user);
    // Checked before `settingsOf`, so that looking up an unknown id leaves no row behind.
    if (!account) return undefined;
    const { allowType, customFields } = settingsOf(user);
    return {
      userID: user,
      nick: account.name,
      avatar: account.profileImage ?? '',
      selfSignature: account.description ?? '',
      allowType,
      profileCustomField: JSON.parse(customFields) as ProfileCustomField[],
    };
  };
  const requireProfile = (user: string) =>
    profileOf(user) ?? refuse('personNotFound', 'There is no such person');
  /** What stands beside a message. */
  const faceOf = (user: string) => {
    // Unlike `requireProfile` this refuses nobody: without an account the name and picture are
    // empty, so a list can still be shown when one of its people is gone.
    const account = accounts.byImUserId(user);
    if (!account) return { nick: user === SYSTEM_USER ? systemProfile.nick : '', avatar: '' };
    return { nick: account.name, avatar: account.profileImage ?? '' };
  };

  // Looks one way only. A full friendship is two rows, and one of them can be missing after
  // `unfriend`.
  const isFriend = (user: string, friend: string) =>
    !!store.get('SELECT 1 AS found FROM im_friends WHERE user = ? AND friend = ?', user, friend);
  const hasBlocked = (user: string, other: string) =>
    !!store.get('SELECT 1 AS found FROM im_blocked WHERE user = ? AND blocked = ?', user, other);
  // Empty for a friend without a remark and for a stranger alike, so it can't tell whether
  // somebody is a friend.
  const remarkOf = (user: string, friend: string) =>
    store.get<{ remark: string }>(
      'SELECT remark FROM im_friends WHERE user = ? AND friend = ?',
      user,
      friend,
    )?.remark ?? '';

  const friendsOf = (user: string): Friend[] =>
    store
      .all<{ friend: string; remark: string }>(
        'SELECT friend, remark FROM im_friends WHERE user = ?',
        user,
      )
      .flatMap(({ friend, remark }) => {
        // A friend whose account is gone is left out of the list, but the row stays.
        const profile = profileOf(friend);
        return profile ? [{ userID: friend, remark, profile }] : [];
      });

  // The target sees each application, the applicant only those not hidden. `?1` stands for the
  // same user in all places, so one value is bound.
  const applicationsOf = (user: string): FriendApplicationList => {
    const rows = store.all<ApplicationRow>(
      `SELECT * FROM im_friend_applications
       WHERE target = ?1 OR (applicant = ?1 AND isHiddenFromApplicant = 0) ORDER BY time DESC`,
      user,
    );
    // Only applications to this user count as unread. With one read and one unread received and
    // one sent, the count is 1.
    return {
      friendApplicationList: rows.map(({ applicant, target, wording, time }) => {
        // The entry shows the other side, whichever side the user is on.
        const isMine = applicant === user;
        const userID = isMine ? target : applicant;
        const type = isMine ? TYPES.SNS_APPLICATION_SENT_BY_ME : TYPES.SNS_APPLICATION_SENT_TO_ME;
        return { userID, ...faceOf(userID), type, wording, time };
      }),
      unreadCount: rows.filter(({ target, isRead }) => target === user && !isRead).length,
    };
  };
  const blockedBy = (user: string) =>
    store
      .all<{ blocked: string }>('SELECT blocked FROM im_blocked WHERE user = ?', user)
      .map(({ blocked }) => blocked);

  const eventOf = (user: string, what: Changed) => {
    switch (what) {
      case 'profile':
        return { type: 'profile' as const, profile: requireProfile(user) };
      case 'friends':
        return { type: 'friends' as const, friends: friendsOf(user) };
      case 'applications':
        return { type: 'friendApplications' as const, applications: applicationsOf(user) };
      case 'blocked':
        return { type: 'blocked' as const, userIDList: blockedBy(user) };
    }
  };

  // Writes both directions. `remarkOfB` is what `a` calls `b`; in the other direction the remark
  // starts empty. A row that is already there keeps its remark. The callers run this within
  // `journal.change`.
  const befriend = (a: string, b: string, remarkOfB = '') => {
    const add =
      'INSERT INTO im_friends (user, friend, remark) VALUES (?, ?, ?) ON CONFLICT DO NOTHING';
    store.run(add, a, b, remarkOfB);
    store.run(add, b, a, '');
    // Applications in either direction are settled now, whoever of the two had asked.
    store.run(
      `DELETE FROM im_friend_applications
       WHERE (applicant = ?1 AND target = ?2) OR (applicant = ?2 AND target = ?1)`,
      a,
      b,
    );
    for (const user of [a, b]) {
      touch(user, 'friends');
      touch(user, 'applications');
    }
  };

  // Hidden applications are found too, so a person can still accept one that the applicant has
  // removed from their own list.
  const application = (applicant: string, target: string) =>
    store.get<ApplicationRow>(
      'SELECT * FROM im_friend_applications WHERE applicant = ? AND target = ?',
      applicant,
      target,
    );

  // A new name or picture shows at once wherever friends see it.
  accounts.onChanged((account: Account) =>
    journal.change(() => {
      touch(account.imUserId, 'profile');
      // Asks who has this account as a friend, and not whom the account has, since it is their
      // lists that show the name.
      const friends = store.all<{ user: string }>(
        'SELECT user FROM im_friends WHERE friend = ?',
        account.imUserId,
      );
      for (const { user } of friends) touch(user, 'friends');
    }),
  );

  return {
    profileOf,
    requireProfile,
    faceOf,
    isFriend,
    hasBlocked,
    remarkOf,
    friendsOf,
    applicationsOf,
    blockedBy,
    settingsOf,

    updateProfile(user: string, change: ServiceCalls['updateMyProfile']['request']): UserProfile {
      return journal.change(() => {
        const { allowType, profileCustomField: fields, nick, avatar, selfSignature } = change;
        const present = settingsOf(user);
        // The stored fields go in first and the new ones over them. With a=1 and b=2 stored, a
        // change of b=3 and c=4 gives a=1, b=3, c=4. A key that isn't named stays as it was.
        const changed = new Map<string, string>();
        for (const { key, value } of JSON.parse(present.customFields) as ProfileCustomField[]) {
          changed.set(key, value);
        }
        for (const { key, value } of fields ?? []) changed.set(key, value);
        // The row exists by now, because `settingsOf` was called above. Without a new `allowType`
        // the present one is written again.
        store.run(
          'UPDATE im_people SET allowType = ?, customFields = ? WHERE user = ?',
          allowType ?? present.allowType,
          JSON.stringify([...changed].map(([key, value]) => ({ key, value }))),
          user,
        );
        const account = accounts.byImUserId(user);
        if (account) {
          // These three belong to the account and not to `im_people`. Those that the change
          // doesn't name are passed as undefined.
          accounts.update(account.id, {
            name: nick,
            profileImage: avatar,
            description: selfSignature,
          });
        }
        return requireProfile(user);
      });
    },

    // Moves no revision and tells no phone, so `changedSince` doesn't report this option.
    setReceiveOption(user: string, option: ReceiveOption) {
      settingsOf(user);
      store.run('UPDATE im_people SET receiveOption = ? WHERE user = ?', option, user);
    },

    check(user: string, others: readonly string[]): FriendCheck[] {
      return others.map((userID) => {
        // Both directions are looked up. If only the user has the other as a friend, the relation
        // is `SNS_TYPE_A_WITH_B`. Unknown people are not refused but have no relation.
        const [mine, theirs] = [isFriend(user, userID), isFriend(userID, user)];
        const relation: FriendRelation = mine
          ? theirs
            ? TYPES.SNS_TYPE_BOTH_WAY
            : TYPES.SNS_TYPE_A_WITH_B
          : theirs
            ? TYPES.SNS_TYPE_B_WITH_A
            : TYPES.SNS_TYPE_NO_RELATION;
        return { userID, relation };
      });
    },

    requestFriend(
      user: string,
      target: string,
      { wording = '', remark = '' }: { wording?: string; remark?: string } = {},
    ): FriendRequestOutcome {
      return journal.change(() => {
        const profile = requireProfile(target);
        if (target === user) refuse('badRequest', 'Nobody can be a friend of themselves');
        // Both directions must be there. After a one-sided `unfriend` a new request goes on, and
        // `befriend` adds the missing row.
        if (isFriend(user, target) && isFriend(target, user)) return 'alreadyFriends';
        if (hasBlocked(target, user))
          refuse('blockedByPeer', 'This person takes no requests from you');
        // Whoever asks back has agreed.
        const isAnswer = application(target, user) !== undefined;
        // An answer is looked at before `ALLOW_TYPE_DENY_ANY`: people who take no requests can
        // still be befriended by those whom they asked themselves.
        if (isAnswer || profile.allowType === TYPES.ALLOW_TYPE_ALLOW_ANY) {
          befriend(user, target, remark);
          return 'added';
        }
        if (profile.allowType === TYPES.ALLOW_TYPE_DENY_ANY) {
          refuse('requestsClosed', 'This person takes no friend requests');
        }
        // Asking again renews the application: the new words and time replace the old, it counts
        // as unread, and the applicant sees it again if they had hidden it.
        store.run(
          `INSERT INTO im_friend_applications (applicant, target, wording, remark, time)
           VALUES (?, ?, ?, ?, ?)
           ON CONFLICT DO UPDATE SET wording = excluded.wording, remark = excluded.remark,
             time = excluded.time, isRead = 0, isHiddenFromApplicant = 0`,
          user,
          target,
          wording,
          remark,
          journal.now(),
        );
        touch(user, 'applications');
        touch(target, 'applications');
        return 'requested';
      });
    },

    accept(user: string, { userID, remark = '' }: ServiceCalls['acceptFriend']['request']) {
      journal.change(() => {
        // Here the other person is the applicant and the user the target. It must be read before
        // `befriend`, which deletes the row.
        const asked = application(userID, user) ?? refuse('badRequest', 'This request is gone');
        befriend(user, userID, remark);
        // The remark that the applicant chose when asking belongs in their own row, which
        // `befriend` has added with an empty one.
        if (asked.remark) {
          store.run(
            'UPDATE im_friends SET remark = ? WHERE user = ? AND friend = ?',
            asked.remark,
            userID,
            user,
          );
        }
      });
    },

    /** Refusing removes the request for both; deleting one's own leaves it with the other. */
    dropApplication(user: string, other: string, isSentByMe: boolean) {
      journal.change(() => {
        if (isSentByMe) {
          // The row stays, so the target can still accept or refuse.
          store.run(
            'UPDATE im_friend_applications SET isHiddenFromApplicant = 1 WHERE applicant = ? AND target = ?',
            user,
            other,
          );
        } else {
          store.run(
            'DELETE FROM im_friend_applications WHERE applicant = ? AND target = ?',
            other,
            user,
          );
          // Only a deleted row changes the list of the other person; hiding leaves it as it was,
          // so they are not told.
          touch(other, 'applications');
        }
        touch(user, 'applications');
      });
    },

    readApplications(user: string) {
      journal.change(() => {
        const { changes } = store.run(
          'UPDATE im_friend_applications SET isRead = 1 WHERE target = ? AND isRead = 0',
          user,
        );
        // Reading again when nothing is unread makes no new revision and no event.
        if (changes > 0) touch(user, 'applications');
      });
    },

    remark(user: string, friend: string, remark: string): Friend {
      return journal.change(() => {
        const { changes } = store.run(
          'UPDATE im_friends SET remark = ? WHERE user = ? AND friend = ?',
          remark,
          user,
          friend,
        );
        // SQLite counts the rows that matched, even where the value stays the same. So 0 means
        // that there is no such friend, and setting the same remark again is no error.
        if (changes === 0) refuse('friendsOnly', 'This person is not a friend');
        touch(user, 'friends');
        return { userID: friend, remark, profile: requireProfile(friend) };
      });
    },

    unfriend(user: string, friends: readonly string[], isBothWays: boolean) {
      journal.change(() => {
        const remove = 'DELETE FROM im_friends WHERE user = ? AND friend = ?';
        for (const friend of friends) {
          store.run(remove, user, friend);
          // The other person is told only if a row of theirs was really removed. Without
          // `isBothWays` they keep the user as a friend, and `check` then answers
          // `SNS_TYPE_B_WITH_A`.
          if (isBothWays && store.run(remove, friend, user).changes > 0) touch(friend, 'friends');
        }
        touch(user, 'friends');
      });
    },

    block(user: string, others: readonly string[]): string[] {
      return journal.change(() => {
        for (const other of others) {
          // One unknown id ends the whole call with a refusal. Friendships are left alone by
          // blocking.
          requireProfile(other);
          // Names no columns, so the values must follow their order in the table: first who
          // blocks, then who is blocked.
          store.run('INSERT INTO im_blocked VALUES (?, ?) ON CONFLICT DO NOTHING', user, other);
        }
        touch(user, 'blocked');
        return blockedBy(user);
      });
    },

    unblock(user: string, others: readonly string[]): string[] {
      return journal.change(() => {
        // No profile is required here, so that people whose account is gone can be unblocked too.
        for (const other of others) {
          store.run('DELETE FROM im_blocked WHERE user = ? AND blocked = ?', user, other);
        }
        touch(user, 'blocked');
        return blockedBy(user);
      });
    },

    /** What has changed of these lists since a phone last heard of them. */
    changedSince(user: string, known: number) {
      const row = settingsOf(user);
      const revisions = {
        profile: row.profileRev,
        friends: row.friendsRev,
        applications: row.applicationsRev,
        blocked: row.blockedRev,
      };
      // Strictly greater, as the phone already has the revision it names. If it knows 7 and the
      // revisions are 5, 9, 7 and 8 in the order above, it gets its friends and its blocked
      // people.
      return (Object.keys(revisions) as Changed[])
        .filter((what) => revisions[what] > known)
        .map((what) => eventOf(user, what));
    },
  };
}
export type People = ReturnType<typeof createPeople>;
