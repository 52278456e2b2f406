/*
 * Stores a friendship as two rows of im_friends, one for each side with its own remark, and a
 * waiting request as one row of im_friend_applications. A request makes friends at once where the
 * target takes anybody or has asked first; otherwise it waits until it is accepted, dropped or
 * answered by a request in return. Changes to either table run inside journal.change and mark the
 * lists of the people concerned, whose describers then read the tables in full. A changed remark
 * also goes to sides. The methods of createBlocks are part of the returned object, since requests
 * depend on blocks too.
 */
import type { Accounts } from '@/local/accounts/accounts';
import { createRateLimit } from '@/local/api/rateLimit';
import { TYPES, type FriendRelation } from '@/platform/im/constants';
import type { FriendRecord, FriendCheck } from '@/platform/im/models/people';
import type { ServiceCalls } from '@/platform/im/protocol';
import type { ServiceContext } from '@/local/im/serviceContext';
import { refuse } from '@/local/im/imError';
import { createBlocks } from './blocks';
import { createInvitationRule } from './groupInvitations';
import type { PersonalLists } from './personalLists';
import type { Profiles } from './profiles';
import type { ConversationSides } from '@/local/im/messages/conversationSides';

/**
 * At most one row for each applicant and target. isRead belongs to the target and
 * isHiddenFromApplicant to the applicant; both are 0 or 1.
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

/**
 * One text for an inactive account, a block, a person who takes no requests and too many requests
 * to the same person, so that these refusals read alike.
 */
const CLOSED = 'This person takes no friend requests';

export type FriendRequestOutcome = 'added' | 'requested' | 'alreadyFriends';

/**
 * isMine tells whether the first person has the second on their list, isTheirs the reverse. After
 * a one-sided removal only one of them is true.
 */
function relation(isMine: boolean, isTheirs: boolean): FriendRelation {
  if (isMine) return isTheirs ? TYPES.SNS_TYPE_BOTH_WAY : TYPES.SNS_TYPE_A_WITH_B;
  return isTheirs ? TYPES.SNS_TYPE_B_WITH_A : TYPES.SNS_TYPE_NO_RELATION;
}

/** Friendships, friend requests and blocked people. */
export function createFriends(
  context: ServiceContext,
  accounts: Accounts,
  lists: PersonalLists,
  profiles: Profiles,
  sides: ConversationSides,
) {
  const { store, journal } = context;
  const isFriend = (user: string, friend: string) =>
    !!store.get('SELECT 1 AS found FROM im_friends WHERE user = ? AND friend = ?', user, friend);
  const areFriends = (a: string, b: string) => isFriend(a, b) && isFriend(b, a);

  const friendsOf = (user: string): FriendRecord[] =>
    store
      .all<{ friend: string; remark: string }>(
        'SELECT friend, remark FROM im_friends WHERE user = ?',
        user,
      )
      .flatMap(({ friend, remark }) => {
        const profile = profiles.profileOf(friend);
        return profile ? [{ userID: friend, remark, profile }] : [];
      });

  const applicationsOf = (user: string): ServiceCalls['getFriendApplications']['result'] => {
    const rows = store.all<ApplicationRow>(
      `SELECT * FROM im_friend_applications
       WHERE target = ?1 OR (applicant = ?1 AND isHiddenFromApplicant = 0) ORDER BY time DESC`,
      user,
    );
    // userID is the other person in either direction. Only requests to the user count as unread:
    // one sent, one read and one new request give 1.
    return {
      friendApplicationList: rows.map(({ applicant, target, wording, time }) => {
        const isMine = applicant === user;
        const userID = isMine ? target : applicant;
        const type = isMine ? TYPES.SNS_APPLICATION_SENT_BY_ME : TYPES.SNS_APPLICATION_SENT_TO_ME;
        return { userID, ...profiles.nameAndAvatarOf(userID), type, wording, time };
      }),
      unreadCount: rows.filter(({ target, isRead }) => target === user && !isRead).length,
    };
  };

  lists.define('friends', (user) => ({ type: 'friends', friends: friendsOf(user) }));
  lists.define('applications', (user) => ({
    type: 'friendApplications',
    applications: applicationsOf(user),
  }));
  const blocks = createBlocks(context, lists, profiles);
  const { hasBlocked } = blocks;

  // A new name or picture shows at once wherever friends see it.
  accounts.onChanged(({ imUserId }) =>
    journal.change(() => {
      // This finds everybody who has the account on their list, also where the account has removed
      // them from its own.
      const friends = store.all<{ user: string }>(
        'SELECT user FROM im_friends WHERE friend = ?',
        imUserId,
      );
      for (const { user } of friends) lists.changed(user, 'friends');
    }),
  );

  const application = (applicant: string, target: string) =>
    store.get<ApplicationRow>(
      'SELECT * FROM im_friend_applications WHERE applicant = ? AND target = ?',
      applicant,
      target,
    );

  /** Makes `a` and `b` friends on `a`'s wish; `theirs` is `b`'s request, if any. Empty remarks replace none. */
  const befriend = (a: string, b: string, remarkOfB: string, theirs?: ApplicationRow) => {
    // An empty remark becomes NULL, so coalesce keeps the old one: 'Bo' and '' give 'Bo'. max
    // keeps isOwnWish at 1 once it was set, even when the other side adds the person again with 0.
    const add = `INSERT INTO im_friends (user, friend, remark, isOwnWish) VALUES (?, ?, ?, ?)
      ON CONFLICT DO UPDATE SET remark = coalesce(nullif(excluded.remark, ''), remark),
        isOwnWish = max(isOwnWish, excluded.isOwnWish)`;
    store.run(add, a, b, remarkOfB, 1);
    // Without a request from `b`, the friendship is not `b`'s wish: a new row gets 0, and
    // hasChosen stays false until `b` asks back or writes.
    store.run(add, b, a, theirs?.remark ?? '', theirs ? 1 : 0);
    store.run(
      `DELETE FROM im_friend_applications
       WHERE (applicant = ?1 AND target = ?2) OR (applicant = ?2 AND target = ?1)`,
      a,
      b,
    );
    for (const [user, friend] of [
      [a, b],
      [b, a],
    ] as const) {
      lists.changed(user, 'friends');
      lists.changed(user, 'applications');
      sides.remarkChanged(user, friend);
    }
  };

  /** Limits friend requests to the same person, also after a refusal. */
  const mayAskAgain = createRateLimit(5, 24 * 3_600_000);
  /** Limits all friend requests of one person. */
  const mayRequestFriend = createRateLimit(100, 3_600_000);
  /** Lets `friend` greet `user` again. Only acts of `user` call it, or others could add and greet them all day. */
  const letGreetAgain = (user: string, friend: string) =>
    store.run('DELETE FROM im_greetings WHERE user = ? AND friend = ?', friend, user);

  return {
    ...blocks,
    isFriend,
    areFriends,
    /** Whether `user` has added, accepted or written to `other`: anybody can make themselves a friend unasked. */
    hasChosen: (user: string, other: string) =>
      !!store.get(
        'SELECT 1 FROM im_friends WHERE user = ? AND friend = ? AND isOwnWish = 1',
        ...[user, other],
      ) || sides.hasWrittenTo(user, other),
    friendsOf,
    applicationsOf,
    remarkOf: (user: string, friend: string) =>
      store.get<{ remark: string }>(
        'SELECT remark FROM im_friends WHERE user = ? AND friend = ?',
        user,
        friend,
      )?.remark ?? '',

    /** Whether somebody may be brought into groups by this person. */
    letsBeInvited: createInvitationRule({ areFriends, hasBlocked }, profiles, sides),

    check: (user: string, others: readonly string[]): FriendCheck[] =>
      others.map((userID) => ({
        userID,
        relation: relation(isFriend(user, userID), isFriend(userID, user)),
      })),

    /** Counts the greeting that new friends may send, whatever their privacy settings; false after the first one. */
    greetOnce: (user: string, friend: string) =>
      store.run('INSERT INTO im_greetings VALUES (?, ?) ON CONFLICT DO NOTHING', user, friend)
        .changes > 0,

    requestFriend(
      user: string,
      target: string,
      { wording = '', remark = '' }: { wording?: string; remark?: string } = {},
    ): FriendRequestOutcome {
      return journal.change(() => {
        const { allowType } = profiles.requireProfile(target);
        if (target === user) refuse('badRequest', 'Nobody can be a friend of themselves');
        if (areFriends(user, target)) {
          // The user's row may come from the other's act alone and hold 0. Asking now makes it
          // their own wish, which hasChosen reads; the lists show no such flag, so none is marked.
          const wish = 'UPDATE im_friends SET isOwnWish = 1 WHERE user = ? AND friend = ?';
          store.run(wish, user, target);
          return 'alreadyFriends';
        }
        // Inactive accounts and blocks give the same refusal, so that nobody learns that they are blocked.
        const isHere = accounts.byImUserId(target)?.status === 'active';
        if (!isHere || hasBlocked(target, user)) refuse('requestsClosed', CLOSED);
        const theirs = application(target, user);
        // An answer to a waiting request is not counted, so somebody at their limit can still
        // accept by asking. Any other request that gets this far counts, even if it is refused
        // below.
        if (!theirs && !mayRequestFriend(user)) {
          refuse('tooOften', 'Too many friend requests. Try again later.');
        }
        // A request in return accepts the other's own.
        if (theirs || allowType === TYPES.ALLOW_TYPE_ALLOW_ANY) {
          // The target's earlier request is their own act, so it may free the greeting: this
          // deletes the row (user, target) that would make greetOnce return false.
          if (theirs) letGreetAgain(target, user);
          befriend(user, target, remark, theirs);
          return 'added';
        }
        // A target who takes no requests uses up none of the five tries a day, as && stops before
        // the limiter. The key has a direction: requests from the target to the user are counted
        // apart.
        const isOpen = allowType !== TYPES.ALLOW_TYPE_DENY_ANY && mayAskAgain(user + target);
        if (!isOpen) refuse('requestsClosed', CLOSED);
        // Asking again writes over the waiting row, makes it unread for the target and brings it
        // back for an applicant who had hidden it.
        store.run(
          `INSERT INTO im_friend_applications (applicant, target, wording, remark, time)
           VALUES (?, ?, ?, ?, ?)
           ON CONFLICT DO UPDATE SET wording = excluded.wording, remark = excluded.remark,
             time = excluded.time, isRead = 0, isHiddenFromApplicant = 0`,
          user,
          target,
          // Muted people may still ask, but their message is left out.
          profiles.hasVoice(user) ? wording : '',
          remark,
          journal.now(),
        );
        lists.changed(user, 'applications');
        lists.changed(target, 'applications');
        return 'requested';
      });
    },

    accept(user: string, { userID, remark = '' }: ServiceCalls['acceptFriend']['request']) {
      journal.change(() => {
        // refuse throws, so from here on there is a row. It can be gone because the request was
        // already accepted or refused.
        const asked = application(userID, user) ?? refuse('badRequest', 'This request is gone');
        letGreetAgain(user, userID);
        befriend(user, userID, remark, asked);
      });
    },

    /** Refusing removes the request for both; deleting one's own leaves it with the other. */
    dropApplication(user: string, other: string, isSentByMe: boolean) {
      journal.change(() => {
        if (isSentByMe) {
          // The row stays for the target, who can still accept it, so only the user's own list is
          // marked.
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
          lists.changed(other, 'applications');
        }
        lists.changed(user, 'applications');
      });
    },

    readApplications(user: string) {
      journal.change(() => {
        const { changes } = store.run(
          'UPDATE im_friend_applications SET isRead = 1 WHERE target = ? AND isRead = 0',
          user,
        );
        if (changes > 0) lists.changed(user, 'applications');
      });
    },

    remark(user: string, friend: string, remark: string): FriendRecord {
      return journal.change(() => {
        // An UPDATE counts the rows it matches, even with the same remark, so 0 means that there
        // is no such friend. Unlike in befriend, an empty remark here clears the old one.
        const { changes } = store.run(
          'UPDATE im_friends SET remark = ? WHERE user = ? AND friend = ?',
          remark,
          user,
          friend,
        );
        if (changes === 0) refuse('notFriends', 'This person is not a friend');
        lists.changed(user, 'friends');
        sides.remarkChanged(user, friend);
        return { userID: friend, remark, profile: profiles.requireProfile(friend) };
      });
    },

    unfriend(user: string, friends: readonly string[], isBothWays: boolean) {
      journal.change(() => {
        const remove = 'DELETE FROM im_friends WHERE user = ? AND friend = ?';
        for (const friend of friends) {
          store.run(remove, user, friend);
          letGreetAgain(user, friend);
          sides.remarkChanged(user, friend);
          // With isBothWays false, && stops before the second delete and the friend keeps their
          // row. The friend's list is marked only if a row was there.
          if (isBothWays && store.run(remove, friend, user).changes > 0) {
            lists.changed(friend, 'friends');
            sides.remarkChanged(friend, user);
          }
        }
        lists.changed(user, 'friends');
      });
    },

    /** Removes a deleted account from all friends and friend requests. */
    forget(user: string) {
      journal.change(() => {
        // Read before the deletes, which take away the rows that tell whom to notify. UNION drops
        // duplicates, so a friend who also has a request open comes up once.
        const theirs = store.all<{ other: string }>(
          `SELECT user AS other FROM im_friends WHERE friend = ?1
           UNION SELECT applicant FROM im_friend_applications WHERE target = ?1
           UNION SELECT target FROM im_friend_applications WHERE applicant = ?1`,
          user,
        );
        store.run('DELETE FROM im_friends WHERE user = ?1 OR friend = ?1', user);
        store.run('DELETE FROM im_friend_applications WHERE applicant = ?1 OR target = ?1', user);
        for (const { other } of theirs) {
          lists.changed(other, 'friends');
          lists.changed(other, 'applications');
        }
      });
    },
  };
}
export type Friends = ReturnType<typeof createFriends>;
