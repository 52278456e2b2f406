/*
 * Carries out what people ask to do with the members of a group, leaving the writes to the group
 * book. Methods that change something run inside `journal.change`: they check the person's rights
 * first, then any limit on frequency, and only then write and announce. People come in by joining
 * or by being added, and both ways end either in `book.enter` or in a request that waits for
 * approval. The two rate limits are created once and shared by all calls.
 */
import { isAllowedName } from '@/local/accounts/personNames';
import { createRateLimit } from '@/local/api/rateLimit';
import { TYPES, type JoinStatus } from '@/platform/im/constants';
import type { Group, GroupMember } from '@/platform/im/models/groups';
import type { ServiceCalls } from '@/platform/im/protocol';
import type { Friends } from '@/local/im/people/friends';
import type { ServiceContext } from '@/local/im/serviceContext';
import type { GroupApplications } from './groupApplications';
import { MOST_MEMBERS, type GroupBook, type MemberRow } from './groupBook';
import { entrance, invitation, looksAfterGroup, mayChange, outranks } from './groupRules';
import { refuse } from '@/local/im/imError';
import type { Membership } from './membership';
import type { Profiles } from '@/local/im/people/profiles';

/**
 * A larger `count` is cut down to this, not refused.
 */
const LARGEST_PAGE = 200;
/** How an invitation that waits for an owner or admin is marked. */
const WAITS = 3;

/** The members of groups: joining, inviting, removing, muting, roles and group nicknames. */
export function createGroupMembers(
  { store, journal }: ServiceContext,
  profiles: Profiles,
  friends: Friends,
  membership: Membership,
  book: GroupBook,
  applications: GroupApplications,
) {
  // Counts stored members only, so it doesn't shrink while `add` is still collecting newcomers.
  const placesLeft = (groupID: string) => MOST_MEMBERS - membership.memberIDs(groupID).length;
  /** The other member's row; refuses unless `user` outranks them. */
  const subordinate = (groupID: string, user: string, other: string): MemberRow => {
    // Refuses in turn people outside the group, members without a leading role, and targets who
    // aren't members, before the two roles are compared.
    const { mine } = book.allowed(groupID, user, looksAfterGroup);
    const theirs = book.requireMember(groupID, other);
    if (!outranks(mine.role, theirs.role)) {
      refuse('notAllowed', 'Your role in this group does not allow this');
    }
    return theirs;
  };

  /** Limits how often somebody joins again: coming and going leaves two lines in everybody's chat. */
  const mayEnter = createRateLimit(10, 3_600_000);

  /** Limits mutes and new roles: each leaves a line in everybody's chat. */
  const mayRule = createRateLimit(60, 60_000);
  // Mutes and role changes draw on one allowance per person, across all groups.
  const limitRuling = (user: string) => {
    if (!mayRule(user)) refuse('tooOften', 'Too many changes. Wait a minute.');
  };

  const members = {
    has: (groupID: string, user: string): boolean => !!membership.standing(groupID, user),

    join(user: string, groupID: string, note = ''): { status: JoinStatus; group: Group } {
      return journal.change(() => {
        const group = book.require(groupID);
        // `toGroup` looks up the membership when this is called, so after `enter` the answer holds
        // the new count and the person's own entry.
        const answer = (status: JoinStatus) => ({ status, group: book.toGroup(group, user) });
        // Comes before the check for room, so a member of a full group gets this status and not a
        // refusal.
        if (book.memberOf(groupID, user)) return answer(TYPES.JOIN_STATUS_ALREADY_IN_GROUP);
        // Applies to groups that ask for approval too: a full group doesn't even take the request.
        if (placesLeft(groupID) <= 0) refuse('notAllowed', 'This group is full');
        switch (entrance(group.joinOption)) {
          case 'open':
            // The key joins person and group, so each group is counted separately. Live rooms skip
            // the limit because they get no tips.
            if (group.type !== TYPES.GRP_AVCHATROOM && !mayEnter(user + groupID)) {
              refuse('tooOften', 'You have come and gone too often. Try again later.');
            }
            book.enter(groupID, [user]);
            book.tip({
              groupID,
              operator: user,
              operationType: TYPES.GRP_TIP_MBR_JOIN,
              users: [user],
            });
            return answer(TYPES.JOIN_STATUS_SUCCESS);
          case 'ask':
            applications.ask(groupID, user, { note });
            return answer(TYPES.JOIN_STATUS_WAIT_APPROVAL);
          case 'closed':
            // Phones know this refusal by its Chinese word.
            return refuse('notAllowed', '该群禁止申请加群 (this group takes no requests)');
        }
      });
    },

    members(user: string, { groupID, count, offset }: ServiceCalls['getMembers']['request']) {
      book.allowed(groupID, user);
      // Newcomers get the highest place, so they appear at the end and don't shift pages that were
      // already read.
      const rows = store.all<MemberRow>(
        'SELECT * FROM im_members WHERE groupID = ? ORDER BY place LIMIT ? OFFSET ?',
        groupID,
        Math.min(count, LARGEST_PAGE),
        offset,
      );
      // With 450 members, offset 200 and 200 rows give 400, so more follow; offset 400 and 50 rows
      // give 450, which completes the list.
      const isCompleted = offset + rows.length >= membership.memberIDs(groupID).length;
      return { memberList: rows.map(book.toMember), isCompleted };
    },

    /** The entries of these members; people outside the group get none. */
    memberProfiles(user: string, groupID: string, users: readonly string[]): GroupMember[] {
      book.require(groupID);
      const isInside = !!book.memberOf(groupID, user);
      // People who aren't in the group drop out, so the result can be shorter than `users` and
      // can't be matched by index. An outsider gets an empty list, not a refusal.
      return users
        .filter((other) => isInside || other === user)
        .flatMap((other) => book.memberOf(groupID, other) ?? [])
        .map(book.toMember);
    },

    add(
      user: string,
      groupID: string,
      users: readonly string[],
    ): ServiceCalls['addMembers']['result'] {
      return journal.change(() => {
        // Each member may get this far; whether they can add directly, must ask or can't invite
        // depends on the group's type, its invite option and their role.
        const { group, mine } = book.allowed(groupID, user);
        const way = invitation(group.type, group.inviteOption, mine.role);
        if (way === 'closed') refuse('notAllowed', 'This group takes no invitations');
        const answer: ServiceCalls['addMembers']['result'] = {
          successUserIDList: [],
          failureUserIDList: [],
          existedUserIDList: [],
          overLimitUserIDList: [],
          memberList: [],
        };
        // The same array as in the answer, so each push below also fills `successUserIDList`.
        const { successUserIDList: newcomers } = answer;
        // The set drops repeated names, which would otherwise be entered twice. One unsuitable
        // person doesn't stop the others; each ends up in a list of the answer.
        for (const other of new Set(users)) {
          if (book.memberOf(groupID, other)) answer.existedUserIDList.push(other);
          else if (!profiles.exists(other) || !friends.letsBeInvited(other, user)) {
            // Unknown people and those who don't let this person invite them share one list, so
            // the answer doesn't tell which it was.
            answer.failureUserIDList.push(other);
          } else if (newcomers.length >= placesLeft(groupID)) {
            // With 9,998 members there are 2 places: the first two newcomers fit, and the third
            // finds 2 >= 2 and goes over the limit.
            answer.overLimitUserIDList.push(other);
          } else if (way === 'ask') {
            // The inviting member is the applicant here, and the person invited is the one who
            // would enter.
            applications.ask(groupID, user, { invitee: other });
            answer.memberList.push({ userID: other, result: WAITS });
          } else {
            newcomers.push(other);
            answer.memberList.push({ userID: other, result: 1 });
          }
        }
        // Without this check an empty list would still raise the group's revision and send events
        // and a tip.
        if (newcomers.length > 0) {
          book.enter(groupID, newcomers);
          book.tip({
            groupID,
            operator: user,
            operationType: TYPES.GRP_TIP_MBR_JOIN,
            users: newcomers,
          });
        }
        return answer;
      });
    },

    remove(user: string, groupID: string, users: readonly string[]) {
      journal.change(() => {
        // Checked even though `subordinate` does it again, because a list without any members
        // would otherwise skip the check.
        book.allowed(groupID, user, looksAfterGroup);
        const removed = users.filter((other) => book.memberOf(groupID, other));
        // Everybody is checked before anything is written, so one person whom the user doesn't
        // outrank stops the whole removal.
        for (const other of removed) subordinate(groupID, user, other);
        if (removed.length === 0) return;
        const operationType = TYPES.GRP_TIP_MBR_KICKED_OUT;
        // Sent before `leave`, while the nicknames of the removed people can still be looked up as
        // members.
        book.tip({ groupID, operator: user, operationType, users: removed });
        book.leave(groupID, removed, 'removed');
      });
    },

    setRole(user: string, { groupID, userID, role }: ServiceCalls['setMemberRole']['request']) {
      journal.change(() => {
        book.allowed(groupID, user, (mine, type) => mayChange('admins', type, mine));
        const theirs = book.requireMember(groupID, userID);
        // Ownership can be neither given nor taken away here.
        if (role === 'Owner' || theirs.role === 'Owner') {
          refuse('badRequest', 'A group has one owner');
        }
        // Leaves before the limit and the tip, so setting the same role again costs nothing and
        // adds no line to the chat.
        if (theirs.role === role) return;
        limitRuling(user);
        const isAdmin = role === 'Admin';
        book.tip({
          groupID,
          operator: user,
          operationType: isAdmin ? TYPES.GRP_TIP_MBR_SET_ADMIN : TYPES.GRP_TIP_MBR_CANCELED_ADMIN,
          users: [userID],
        });
        book.changeMember(groupID, userID, 'role', role);
      });
    },

    /** `muteTime` in seconds from now; 0 lifts the mute. */
    mute(user: string, { groupID, userID, muteTime }: ServiceCalls['muteMember']['request']) {
      journal.change(() => {
        // Called only for its refusals; the returned row isn't needed.
        subordinate(groupID, user, userID);
        limitRuling(user);
        const operationType = TYPES.GRP_TIP_MBR_PROFILE_UPDATED;
        book.tip({ groupID, operator: user, operationType, users: [userID], muteTime });
        // The tip carries the length, the row the end: a mute of 600 set at 1,000 is stored as
        // 1,600. 0 or less stores 0.
        const muteUntil = muteTime > 0 ? journal.now() + muteTime : 0;
        book.changeMember(groupID, userID, 'muteUntil', muteUntil);
      });
    },

    setNameCard(user: string, groupID: string, other: string, nameCard: string) {
      journal.change(() => {
        // The group nickname shows beside all of the member's messages, and each change goes to all members.
        profiles.limitProfileChanges(user);
        // The person making the change must not be muted, even when it is another member's
        // nickname.
        book.requireUnmutedMember(book.allowed(groupID, user).mine);
        // One's own nickname needs no rank; another's needs a higher role than theirs.
        if (other !== user) subordinate(groupID, user, other);
        // An empty nickname skips the name check, so that it can be cleared.
        if (nameCard && !isAllowedName(nameCard)) refuse('badRequest', 'Choose another name');
        book.changeMember(groupID, other, 'nameCard', nameCard);
      });
    },
  };
  return members;
}
