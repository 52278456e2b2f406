/*
 * Reads and writes the stored groups and their members, checks what a person may do there, and
 * sends out what changed. Entering, leaving and changing a member each write their rows first and
 * then go through `membersChanged`, which updates the shared membership and lets `changed` give
 * the group a new revision. The events for connected people are queued with `journal.afterwards`
 * and read the stored state only when they run. Chat tips and notices to leaders are separate
 * calls that the callers make themselves.
 */
import {
  TYPES,
  type GroupRole,
  type GroupType,
  type GroupInviteOption,
  type GroupJoinOption,
} from '@/platform/im/constants';
import type { GroupEnding } from '@/platform/im/models/conversations';
import type { Group, GroupMember } from '@/platform/im/models/groups';
import type { GroupNoticePayload, GroupTipPayload } from '@/platform/im/models/payloads';
import type { Delivery } from '@/local/im/messages/delivery';
import type { ServiceContext } from '@/local/im/serviceContext';
import { looksAfterGroup } from './groupRules';
import { refuse } from '@/local/im/imError';
import type { Membership } from './membership';
import type { Profiles } from '@/local/im/people/profiles';
import type { ConversationSides } from '@/local/im/messages/conversationSides';

/**
 * `enter` doesn't enforce this limit, so its callers compare the member count with it first.
 */
export const MOST_MEMBERS = 10_000;

export interface GroupRow {
  id: string;
  conversation: number;
  type: GroupType;
  name: string;
  avatar: string;
  introduction: string;
  notification: string;
  owner: string;
  joinOption: GroupJoinOption;
  inviteOption: GroupInviteOption;
  createTime: number;
  allowViewMemberProfile: number;
  allowMemberContact: number;
  announcement: string | null;
  /**
   * Taken from the journal at each change; the group's conversation gets the same number.
   */
  rev: number;
}

export interface MemberRow {
  groupID: string;
  user: string;
  role: GroupRole;
  nameCard: string;
  /**
   * Compared with `journal.now()`; 0 or a time that has passed means not muted.
   */
  muteUntil: number;
  joinTime: number;
  /**
   * The order of entry within the group, by which member pages are sorted. Gaps stay when people
   * leave.
   */
  place: number;
}

interface Tip {
  groupID: string;
  operator: string;
  /** One of `GRP_TIP_…`. */
  operationType: number;
  users?: readonly string[];
  /**
   * A length of time, not an end time. 0 is passed on too, because it tells that a mute was
   * lifted.
   */
  muteTime?: number;
  newGroupProfile?: GroupTipPayload['newGroupProfile'];
}

/** Stored groups and members, and the events and chat lines that tell members of changes. */
export function createGroupBook(
  { store, journal, connections }: ServiceContext,
  profiles: Profiles,
  membership: Membership,
  sides: ConversationSides,
  delivery: Delivery,
) {
  const find = (groupID: string) =>
    store.get<GroupRow>('SELECT * FROM im_groups WHERE id = ?', groupID);
  const memberOf = (groupID: string, user: string) =>
    store.get<MemberRow>('SELECT * FROM im_members WHERE groupID = ? AND user = ?', groupID, user);

  // Name and avatar come from the profile at the time of the call; the row itself holds only the
  // nickname used in this group.
  const toMember = (row: MemberRow): GroupMember => ({
    userID: row.user,
    ...profiles.nameAndAvatarOf(row.user),
    nameCard: row.nameCard,
    role: row.role,
    muteUntil: row.muteUntil,
    joinTime: row.joinTime,
  });

  // The methods call each other through this name and not through `this`, so one can be passed on
  // by itself, as in `rows.map(book.toMember)`.
  const book = {
    find,
    require: (groupID: string) =>
      find(groupID) ?? refuse('groupNotFound', 'There is no such group'),
    memberOf,
    // For the person acted upon. Somebody who acts without being a member gets `notMember` from
    // `allowed` instead.
    requireMember: (groupID: string, user: string) =>
      memberOf(groupID, user) ?? refuse('otherNotMember', 'This person is not in the group'),
    toMember,

    /** The group, and this person's own member row; refuses outsiders and roles that aren't `isEnough`. */
    allowed(
      groupID: string,
      user: string,
      isEnough: (role: GroupRole, type: GroupType) => boolean = () => true,
    ): { group: GroupRow; mine: MemberRow } {
      const group = book.require(groupID);
      const mine = memberOf(groupID, user) ?? refuse('notMember', 'You are not in this group');
      if (!isEnough(mine.role, group.type)) {
        refuse('notAllowed', 'Your role in this group does not allow this');
      }
      return { group, mine };
    },

    /** Refuses people who are muted everywhere or in this group, for all that members read, not only messages. */
    requireUnmutedMember({ user, muteUntil }: MemberRow) {
      profiles.requireUnmuted(user);
      // The mute ends at its exact time: with `muteUntil` 1,000, a member is refused at 999 and
      // let through at 1,000.
      if (muteUntil > journal.now()) refuse('muted', 'You are muted in this group');
    },

    toGroup(row: GroupRow, viewer: string): Group {
      // Undefined for outsiders, who then get no `selfInfo`, and see the notification only where
      // joining is free.
      const mine = memberOf(row.id, viewer);
      // Outsiders don't see the introduction of a private group.
      const isOpen = mine !== undefined || row.type !== TYPES.GRP_WORK;
      return {
        groupID: row.id,
        name: row.name,
        avatar: row.avatar,
        type: row.type,
        introduction: isOpen ? row.introduction : '',
        notification: mine || row.joinOption === 'FreeAccess' ? row.notification : '',
        ownerID: row.owner,
        memberCount: membership.memberIDs(row.id).length,
        joinOption: row.joinOption,
        inviteOption: row.inviteOption,
        createTime: row.createTime,
        ...(mine && { selfInfo: toMember(mine) }),
      };
    },

    /** Sends the group's new state to all members, and to `also`, who may have just left. */
    changed(groupID: string, also: readonly string[] = []) {
      // One revision serves both the group and its conversation, so the two rows move on together.
      const rev = journal.next();
      store.run('UPDATE im_groups SET rev = ? WHERE id = ?', rev, groupID);
      // The group's name and picture show in everybody's conversation list.
      store.run('UPDATE im_conversations SET rev = ? WHERE id = ?', rev, sides.ofGroup(groupID).id);
      journal.afterwards(() => {
        // Read again at this point so that the event carries the final state. The group may be
        // gone by then, and nobody is told.
        const row = find(groupID);
        if (!row) return;
        // A set, because people who have just entered are both in the member list and in `also`,
        // and should be told once.
        const readers = new Set([...membership.memberIDs(groupID), ...also]);
        for (const user of readers) {
          connections.conversationChanged(user, row.conversation, readers.size);
          // Built for each reader separately, since `toGroup` shows outsiders less and gives
          // members their own entry.
          connections.tell(user, () => ({ type: 'groups', changed: [book.toGroup(row, user)] }));
        }
      });
    },
    membersChanged(groupID: string, userIDList: readonly string[], hasEntered = false) {
      // Comes first, because the steps and events below take the member list from `membership`.
      membership.changed(groupID);
      // Passing the list as `also` lets people who were removed hear of the group once more,
      // although the members event below no longer reaches them.
      book.changed(groupID, userIDList);
      // Whoever comes back into a group hasn't heard of changes meanwhile.
      const returning = new Set(hasEntered ? userIDList : []);
      journal.afterwards(() => {
        for (const user of membership.memberIDs(groupID)) {
          // If c enters a group of a and b, then a and b get the list with c, and c gets an empty
          // one.
          const changed = returning.has(user) ? [] : [...userIDList];
          connections.tell(user, () => ({ type: 'members', groupID, userIDList: changed }));
        }
      });
    },

    /** A line in the chat that says what happened in the group. */
    tip({ groupID, operator, operationType, users = [], muteTime, newGroupProfile }: Tip) {
      // The chats of live rooms keep no history, so they get no tips.
      if (find(groupID)?.type === TYPES.GRP_AVCHATROOM) return;
      // Looks up the nickname in the group at once, so a tip about a removal has to be sent before
      // `leave`.
      const face = (userID: string) => ({
        userID,
        ...profiles.nameAndAvatarOf(userID),
        nameCard: membership.nameCardOf(groupID, userID),
        ...(muteTime !== undefined && { muteTime }),
      });
      const payload: GroupTipPayload = {
        groupID,
        operationType,
        operatorID: operator,
        operatorInfo: face(operator),
        userIDList: [...users],
        memberList: users.map(face),
        ...(newGroupProfile && { newGroupProfile }),
      };
      delivery.toGroup(operator, groupID, { type: TYPES.MSG_GRP_TIP, payload });
    },

    leadersOf: (groupID: string) =>
      membership
        .memberIDs(groupID)
        .filter((user) => looksAfterGroup(membership.standing(groupID, user)?.role)),

    /** Notifies the owner and the admins that somebody asks to join or to bring in another. */
    notice(groupID: string, operator: string, operationType: number) {
      // The name is fixed now, but the leaders are looked up after the change, so the notice goes
      // to whoever leads the group then.
      const { name } = book.require(groupID);
      const payload: GroupNoticePayload = {
        operationType,
        operatorID: operator,
        groupProfile: { groupID, name },
        handleMessage: '',
      };
      const draft = { type: TYPES.MSG_GRP_SYS_NOTICE, payload };
      journal.afterwards(() => {
        for (const user of book.leadersOf(groupID)) {
          delivery.deliverOnly(operator, { user, peer: groupID, isGroup: true }, draft);
        }
      });
    },

    // Expects people who aren't members yet, each named once, and room for them all; the callers
    // see to that.
    enter(groupID: string, users: readonly string[], role: GroupRole = 'Member') {
      // Read once before the loop, which adds the index. With a highest place of 7, two newcomers
      // get 8 and 9; in an empty group the maximum is null and the first gets 1.
      const last = store.get<{ place: number | null }>(
        'SELECT max(place) AS place FROM im_members WHERE groupID = ?',
        groupID,
      );
      users.forEach((user, index) => {
        store.run(
          `INSERT INTO im_members (groupID, user, role, joinTime, place, muteUntil) VALUES (?1, ?2, ?3, ?4, ?5,
             coalesce((SELECT muteUntil FROM im_mutes WHERE groupID = ?1 AND user = ?2), 0))`,
          groupID,
          user,
          role,
          journal.now(),
          (last?.place ?? 0) + 1 + index,
        );
        // Must follow the insert, which copies the kept mute into the member row. Left in place,
        // it would be joined by a second row if the person left again while muted.
        store.run('DELETE FROM im_mutes WHERE groupID = ? AND user = ?', groupID, user);
        sides.joinGroup(user, groupID);
        // Settles open requests and invitations of the new member.
        store.run(
          `DELETE FROM im_group_applications
           WHERE groupID = ?1 AND (invitee = ?2 OR (applicant = ?2 AND invitee = ''))`,
          groupID,
          user,
        );
      });
      book.membersChanged(groupID, users, true);
    },

    leave(groupID: string, users: readonly string[], ending?: GroupEnding) {
      // The copy must come before the delete, since it reads the member row. Somebody muted until
      // 5,000 who leaves at 3,000 and returns at 4,000 is still muted until 5,000; a mute that has
      // run out is dropped. The insert names no columns, so it depends on the column order of
      // `im_mutes`.
      for (const user of users) {
        // Keeps the mute of somebody who leaves, for when they come back.
        store.run(
          `INSERT INTO im_mutes SELECT groupID, user, muteUntil FROM im_members
           WHERE groupID = ? AND user = ? AND muteUntil > ?`,
          groupID,
          user,
          journal.now(),
        );
        store.run('DELETE FROM im_members WHERE groupID = ? AND user = ?', groupID, user);
        sides.leaveGroup(user, groupID, ending);
      }
      // Called once after the loop, so that one revision and one round of events cover everybody
      // who left.
      book.membersChanged(groupID, users);
    },

    changeMember(
      groupID: string,
      user: string,
      column: 'role' | 'muteUntil' | 'nameCard',
      value: string | number,
    ) {
      // A placeholder can stand only for a value, so the column name becomes part of the SQL text;
      // the parameter's type limits it to three names. An unknown member changes no row, yet the
      // events still go out, so callers check membership first.
      store.run(
        `UPDATE im_members SET ${column} = ? WHERE groupID = ? AND user = ?`,
        value,
        groupID,
        user,
      );
      book.membersChanged(groupID, [user]);
    },
  };
  return book;
}
export type GroupBook = ReturnType<typeof createGroupBook>;
