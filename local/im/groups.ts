/*
 * Carries out what people do with groups, from founding and joining to muting, handing over and
 * dismissing. The usual course of a change is to check the caller's role, write inside
 * `journal.change`, post a tip into the group's conversation, and then bump the group's revision
 * and queue events for the members' lines. People come in through `enter` and, save for a
 * dismissal, go through `leave`; both keep member rows, conversation views and the cached member
 * list in step. That cache lives in `createMembership` and must be dropped whenever people are
 * added or removed. Requests that need consent wait as application rows until `answerApplication`
 * takes them up.
 */
import { randomBytes } from 'node:crypto';
import type { Store } from '@/local/store/database';
import type { AddedMembers, GroupChange, NewGroup } from '@/platform/im/chat.types';
import {
  TYPES,
  type GroupRole,
  type GroupType,
  type InviteOption,
  type JoinOption,
  type JoinStatus,
} from '@/platform/im/constants';
import type { Group, GroupApplication, GroupMember, GroupTipPayload } from '@/platform/im/models';
import type { ServiceCalls, ServiceEvent } from '@/platform/im/protocol';
import type { Conversations } from './conversations';
import { defaultOptions, entrance, looksAfterGroup, outranks, type Standing } from './groupRules';
import { refuse } from './imError';
import type { Journal } from './journal';
import type { Lines } from './lines';
import type { Messages } from './messages';
import type { People } from './people';

/**
 * Upper limit for one group, its owner included.
 */
const MOST_MEMBERS = 2000;

interface GroupRow {
  id: string;
  /**
   * The id of the group's row in im_conversations, which is therefore created before the group.
   */
  conversation: number;
  type: GroupType;
  name: string;
  avatar: string;
  introduction: string;
  notification: string;
  owner: string;
  joinOption: JoinOption;
  inviteOption: InviteOption;
  createTime: number;
  allowViewMemberProfile: number;
  allowMemberContact: number;
  /**
   * JSON of a GroupAnnouncement, or null if there is none.
   */
  announcement: string | null;
  rev: number;
}

interface MemberRow {
  groupID: string;
  user: string;
  role: GroupRole;
  nameCard: string;
  muteUntil: number;
  joinTime: number;
  /**
   * Order of entry; member lists and their pages are sorted by it.
   */
  place: number;
}

interface ApplicationRow {
  id: number;
  groupID: string;
  applicant: string;
  /**
   * Filled for an invitation that awaits consent, empty when the applicant asks for themselves.
   */
  invitee: string;
  note: string;
  time: number;
}

export interface GroupAnnouncement {
  content: string;
  mentionAll: boolean;
  updatedAt: string;
  updatedBy: string;
}

export interface GroupSettings {
  allowViewMemberProfile: boolean;
  allowMemberContact: boolean;
  announcement: GroupAnnouncement | null;
}

/** The members of each group, and whom a message to it reaches. */
export function createMembership(store: Store) {
  // Member ids by group, kept until `changed` is called. Adding or removing a member without that
  // call would leave counts and events working from the old list.
  const known = new Map<string, readonly string[]>();
  return {
    memberIDs(groupID: string): readonly string[] {
      const cached = known.get(groupID);
      if (cached) return cached;
      const members = store
        .all<{ user: string }>(
          'SELECT user FROM im_members WHERE groupID = ? ORDER BY place',
          groupID,
        )
        .map(({ user }) => user);
      known.set(groupID, members);
      return members;
    },
    changed: (groupID: string) => void known.delete(groupID),
    exists: (groupID: string) =>
      !!store.get('SELECT 1 AS found FROM im_groups WHERE id = ?', groupID),
    // Read from the database at each call, so roles and mutes are current without a call of
    // `changed`.
    standing: (groupID: string, user: string) =>
      store.get<Standing>(
        'SELECT role, muteUntil FROM im_members WHERE groupID = ? AND user = ?',
        groupID,
        user,
      ),
  };
}
export type Membership = ReturnType<typeof createMembership>;

/** Groups, their members, and who may change what. */
export function createGroups(
  store: Store,
  journal: Journal,
  lines: Lines,
  people: People,
  conversations: Conversations,
  messages: Messages,
  membership: Membership,
) {
  // Refuses instead of returning undefined, so callers can use the row without a check.
  const rowOf = (groupID: string) =>
    store.get<GroupRow>('SELECT * FROM im_groups WHERE id = ?', groupID) ??
    refuse('groupNotFound', 'There is no such group');
  const memberRow = (groupID: string, user: string) =>
    store.get<MemberRow>('SELECT * FROM im_members WHERE groupID = ? AND user = ?', groupID, user);
  const toMember = (row: MemberRow): GroupMember => ({
    userID: row.user,
    ...people.faceOf(row.user),
    nameCard: row.nameCard,
    role: row.role,
    muteUntil: row.muteUntil,
    joinTime: row.joinTime,
  });
  // A member gets `selfInfo`, an outsider does not, so the result must not be shared between
  // viewers.
  const toGroup = (row: GroupRow, viewer: string): Group => {
    const mine = memberRow(row.id, viewer);
    return {
      groupID: row.id,
      name: row.name,
      avatar: row.avatar,
      type: row.type,
      introduction: row.introduction,
      notification: row.notification,
      ownerID: row.owner,
      memberCount: membership.memberIDs(row.id).length,
      joinOption: row.joinOption,
      inviteOption: row.inviteOption,
      createTime: row.createTime,
      ...(mine && { selfInfo: toMember(mine) }),
    };
  };
  const requireRole = (groupID: string, user: string, isEnough: (role: GroupRole) => boolean) => {
    // Run for its refusal alone: an unknown group is reported as such and not as a missing
    // membership.
    rowOf(groupID);
    const mine = memberRow(groupID, user) ?? refuse('notMember', 'You are not in this group');
    if (!isEnough(mine.role)) refuse('notAllowed', 'Your role in this group does not allow this');
    return mine;
  };

  /** Bumps the group and tells every member who is here; `also` may no longer be one. */
  const touch = (groupID: string, also: readonly string[] = []) => {
    store.run('UPDATE im_groups SET rev = ? WHERE id = ?', journal.next(), groupID);
    journal.afterwards(() => {
      const row = store.get<GroupRow>('SELECT * FROM im_groups WHERE id = ?', groupID);
      // By now the group may have been dismissed.
      if (!row) return;
      for (const user of new Set([...membership.memberIDs(groupID), ...also])) {
        // The list entry shows the group's name, avatar and member count, so it changes along with
        // the group.
        lines.conversationChanged(user, row.conversation);
        lines.tell(user, () => ({ type: 'groups', changed: [toGroup(row, user)] }));
      }
    });
  };
  const membersChanged = (groupID: string, userIDList: readonly string[]) => {
    // The callbacks read the member list later and must find the new one.
    membership.changed(groupID);
    // Those who have just left are no longer in the list; passing them along gives them the event
    // too, without `selfInfo`.
    touch(groupID, userIDList);
    journal.afterwards(() => {
      for (const user of membership.memberIDs(groupID)) {
        lines.tell(user, () => ({ type: 'members', groupID, userIDList: [...userIDList] }));
      }
    });
  };

  // Posts a message in the operator's name that tells the group of a change. Name cards are read
  // from the member rows at this moment, so it belongs after `enter` but before `leave`, or the
  // cards come out empty.
  const tip = (
    groupID: string,
    operator: string,
    operationType: number,
    users: readonly string[],
    more: { muteTime?: number; newGroupProfile?: GroupTipPayload['newGroupProfile'] } = {},
  ) => {
    const face = (userID: string) => ({
      userID,
      ...people.faceOf(userID),
      nameCard: conversations.nameCardOf(groupID, userID),
      ...(more.muteTime !== undefined && { muteTime: more.muteTime }),
    });
    const payload: GroupTipPayload = {
      groupID,
      operationType,
      operatorID: operator,
      operatorInfo: face(operator),
      userIDList: [...users],
      memberList: users.map(face),
      ...(more.newGroupProfile && { newGroupProfile: more.newGroupProfile }),
    };
    messages.toGroup(operator, groupID, { type: TYPES.MSG_GRP_TIP, payload });
  };

  // Goes to the receivers one by one and not to the whole group. The group's name is read at once,
  // while the delivery is left to the journal's `afterwards`.
  const notice = (
    groupID: string,
    operator: string,
    receivers: readonly string[],
    operationType: number,
  ) => {
    const { name } = rowOf(groupID);
    const payload = {
      operationType,
      operatorID: operator,
      groupProfile: { groupID, name },
      handleMessage: '',
    };
    journal.afterwards(() => {
      for (const user of receivers) {
        const to = { user, peer: groupID, isGroup: true };
        messages.deliverOnly(operator, to, { type: TYPES.MSG_GRP_SYS_NOTICE, payload });
      }
    });
  };

  // Adds people who must not be members yet; whether there is room and whether they may come in is
  // for the caller to check.
  const enter = (groupID: string, users: readonly string[], role: GroupRole = 'Member') => {
    // Places go on after the highest: with 7 as the last, two newcomers get 8 and 9. An empty
    // group gives null and starts at 1.
    const place =
      (store.get<{ last: number | null }>(
        'SELECT max(place) AS last FROM im_members WHERE groupID = ?',
        groupID,
      )?.last ?? 0) + 1;
    users.forEach((user, index) => {
      store.run(
        'INSERT INTO im_members (groupID, user, role, joinTime, place) VALUES (?, ?, ?, ?, ?)',
        groupID,
        user,
        role,
        journal.now(),
        place + index,
      );
      conversations.joinGroup(user, groupID);
      // Entering settles the invitations for this person and their own request, so these go.
      // Invitations that they have proposed for others stay.
      store.run(
        'DELETE FROM im_group_applications WHERE groupID = ? AND (invitee = ? OR (applicant = ? AND invitee = ?))',
        groupID,
        user,
        user,
        '',
      );
    });
    membersChanged(groupID, users);
  };
  // Also freezes the conversation views, so what is said later stays hidden from those who left.
  const leave = (groupID: string, users: readonly string[]) => {
    for (const user of users) {
      store.run('DELETE FROM im_members WHERE groupID = ? AND user = ?', groupID, user);
      conversations.leaveGroup(user, groupID);
    }
    membersChanged(groupID, users);
  };
  // Takes one query per member, since the cache holds ids without roles.
  const caretakers = (groupID: string) =>
    membership
      .memberIDs(groupID)
      .filter((user) => looksAfterGroup(membership.standing(groupID, user)?.role));
  // Stores a request and tells the owner and admins. If it clashes with one already stored, the
  // note and time are renewed and no second row arises.
  const ask = (groupID: string, applicant: string, invitee: string, note: string) => {
    store.run(
      `INSERT INTO im_group_applications (groupID, applicant, invitee, note, time) VALUES (?, ?, ?, ?, ?)
       ON CONFLICT DO UPDATE SET note = excluded.note, time = excluded.time`,
      groupID,
      applicant,
      invitee,
      note,
      journal.now(),
    );
    const kind = invitee ? TYPES.GRP_NOTICE_INVITE_APPLICATION : TYPES.GRP_NOTICE_JOIN_APPLICATION;
    notice(groupID, applicant, caretakers(groupID), kind);
  };

  // Named so that methods can use one another, as `quit` does with `dismiss`.
  const groups = {
    rowOf,
    requireRole,

    of(user: string): Group[] {
      return store
        .all<GroupRow>(
          'SELECT g.* FROM im_members m JOIN im_groups g ON g.id = m.groupID WHERE m.user = ?',
          user,
        )
        .map((row) => toGroup(row, user));
    },
    // The query goes through the member rows, so a group that the person has left does not show up
    // here even if its revision is newer.
    changedSince(user: string, known: number): ServiceEvent[] {
      const changed = store
        .all<GroupRow>(
          'SELECT g.* FROM im_members m JOIN im_groups g ON g.id = m.groupID WHERE m.user = ? AND g.rev > ?',
          user,
          known,
        )
        .map((row) => toGroup(row, user));
      return changed.length > 0 ? [{ type: 'groups', changed }] : [];
    },
    // Serves outsiders too; `join` relies on this when it answers somebody who still waits for
    // approval.
    get: (user: string, groupID: string): Group => toGroup(rowOf(groupID), user),

    find(user: string, keyword: string): Group[] {
      // Escapes the wildcards of LIKE so that they count as plain characters: "50%" becomes
      // "%50\%%". A blank keyword yields "%%", which puts no limit on the name.
      const pattern = `%${keyword.trim().replace(/[\\%_]/g, '\\$&')}%`;
      // Private groups stay out even when their exact id is given.
      return store
        .all<GroupRow>(
          `SELECT * FROM im_groups WHERE type != 'Private' AND (id = ? OR name LIKE ? ESCAPE '\\') LIMIT 30`,
          keyword.trim(),
          pattern,
        )
        .map((row) => toGroup(row, user));
    },

    create(user: string, request: NewGroup): Group {
      return journal.change(() => {
        // Five random bytes give ten hex digits. An id that is in use is refused, not replaced by
        // another.
        const groupID = request.groupID || randomBytes(5).toString('hex').toUpperCase();
        if (membership.exists(groupID)) refuse('badRequest', 'This group id is taken');
        const options = defaultOptions(request.type);
        // Comes before the group row, which stores this id. A dismissal leaves the conversation
        // row in place, so a group founded later under the same id carries on its numbering.
        const { id } = conversations.create(`GROUP${groupID}`);
        // A blank name falls back to the founder's nick, and options left out take the defaults of
        // the group type.
        store.run(
          `INSERT INTO im_groups (id, conversation, type, name, avatar, introduction, notification, owner,
             joinOption, inviteOption, createTime, rev) VALUES (?, ?, ?, ?, ?, ?, '', ?, ?, ?, ?, ?)`,
          groupID,
          id,
          request.type,
          request.name.trim() || people.faceOf(user).nick,
          request.avatar ?? '',
          request.introduction ?? '',
          user,
          request.joinOption ?? options.joinOption,
          request.inviteOption ?? options.inviteOption,
          journal.now(),
          journal.next(),
        );
        // The founder enters first and separately because of the role.
        enter(groupID, [user], 'Owner');
        const others = new Set((request.memberList ?? []).map(({ userID }) => userID));
        // The founder has entered already and must not be inserted twice.
        others.delete(user);
        // Unknown people are dropped without an error, and so are those beyond 1999, as the
        // founder takes one of the 2000 places.
        const invited = [...others]
          .filter((other) => people.profileOf(other))
          .slice(0, MOST_MEMBERS - 1);
        if (invited.length > 0) enter(groupID, invited);
        tip(groupID, user, TYPES.GRP_TIP_MBR_JOIN, invited.length > 0 ? invited : [user]);
        return groups.get(user, groupID);
      });
    },

    join(user: string, groupID: string, note = ''): { status: JoinStatus; group: Group } {
      return journal.change(() => {
        const row = rowOf(groupID);
        // Built when called, so after `enter` the group already counts the newcomer and carries
        // their `selfInfo`.
        const answer = (status: JoinStatus) => ({ status, group: groups.get(user, groupID) });
        if (memberRow(groupID, user)) return answer(TYPES.JOIN_STATUS_ALREADY_IN_GROUP);
        // Checked before the join option, so a full group takes no requests either.
        if (membership.memberIDs(groupID).length >= MOST_MEMBERS)
          refuse('notAllowed', 'This group is full');
        switch (entrance(row.joinOption, undefined)) {
          case 'open':
            enter(groupID, [user]);
            tip(groupID, user, TYPES.GRP_TIP_MBR_JOIN, [user]);
            return answer(TYPES.JOIN_STATUS_SUCCESS);
          case 'ask':
            ask(groupID, user, '', note);
            return answer(TYPES.JOIN_STATUS_WAIT_APPROVAL);
          case 'closed':
            return refuse('notAllowed', '该群禁止申请加群 (this group takes no requests)');
        }
      });
    },

    quit(user: string, groupID: string) {
      journal.change(() => {
        // Membership is enough here, so the test accepts the role whatever it is.
        const mine = requireRole(groupID, user, () => true);
        // An owner may go when nobody else is left, and the group is then dismissed; with others
        // present it would remain without an owner.
        if (mine.role === 'Owner' && membership.memberIDs(groupID).length > 1) {
          refuse('notAllowed', 'Hand the group over before you leave it');
        }
        if (mine.role === 'Owner') return groups.dismiss(user, groupID);
        tip(groupID, user, TYPES.GRP_TIP_MBR_QUIT, [user]);
        leave(groupID, [user]);
      });
    },

    dismiss(user: string, groupID: string) {
      journal.change(() => {
        requireRole(groupID, user, (role) => role === 'Owner');
        // The conversation id and the members are read before the deletions, because the callback
        // needs both when the rows are gone.
        const { conversation } = rowOf(groupID);
        const members = [...membership.memberIDs(groupID)];
        for (const member of members) conversations.leaveGroup(member, groupID);
        store.run('DELETE FROM im_members WHERE groupID = ?', groupID);
        store.run('DELETE FROM im_group_applications WHERE groupID = ?', groupID);
        store.run('DELETE FROM im_groups WHERE id = ?', groupID);
        membership.changed(groupID);
        // `touch` would not do here, since it finds no group row any more and tells nobody.
        journal.afterwards(() => {
          for (const member of members) lines.conversationChanged(member, conversation);
        });
      });
    },

    update(user: string, change: GroupChange): Group {
      return journal.change(() => {
        const { groupID, ...fields } = change;
        const row = rowOf(groupID);
        // In a small private group everybody may give it a name.
        requireRole(groupID, user, (role) => row.type === 'Private' || looksAfterGroup(role));
        // Fields given as undefined are taken out first; spread as they are, they would overwrite
        // the stored values.
        const next = {
          ...row,
          ...Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)),
        };
        store.run(
          `UPDATE im_groups SET name = ?, avatar = ?, introduction = ?, notification = ?, joinOption = ?,
             inviteOption = ? WHERE id = ?`,
          next.name,
          next.avatar,
          next.introduction,
          next.notification,
          next.joinOption,
          next.inviteOption,
          groupID,
        );
        const { name, notification } = fields;
        // The tip is for a new, non-empty name or notification. Emptying the notification or
        // changing the avatar goes without one, though `touch` still tells the members.
        if ((name && name !== row.name) || (notification && notification !== row.notification)) {
          const newGroupProfile = { ...(name && { name }), ...(notification && { notification }) };
          tip(groupID, user, TYPES.GRP_TIP_GRP_PROFILE_UPDATED, [], { newGroupProfile });
        }
        touch(groupID);
        return groups.get(user, groupID);
      });
    },

    changeOwner(user: string, groupID: string, newOwner: string) {
      journal.change(() => {
        requireRole(groupID, user, (role) => role === 'Owner');
        if (!memberRow(groupID, newOwner)) refuse('notMember', 'This person is not in the group');
        const setRole = 'UPDATE im_members SET role = ? WHERE groupID = ? AND user = ?';
        // The old owner steps down before the new one is set, so handing the group to oneself
        // still ends with the role Owner.
        store.run(setRole, 'Member', groupID, user);
        store.run(setRole, 'Owner', groupID, newOwner);
        // The owner is recorded twice, in the member rows and in the group row, and both must
        // agree.
        store.run('UPDATE im_groups SET owner = ? WHERE id = ?', newOwner, groupID);
        const newGroupProfile = { ownerID: newOwner };
        tip(groupID, user, TYPES.GRP_TIP_GRP_PROFILE_UPDATED, [newOwner], { newGroupProfile });
        // Nobody comes or goes, but the phones have to learn both new roles.
        membersChanged(groupID, [user, newOwner]);
      });
    },

    members(user: string, { groupID, count, offset }: ServiceCalls['getMembers']['request']) {
      requireRole(groupID, user, () => true);
      const rows = store.all<MemberRow>(
        'SELECT * FROM im_members WHERE groupID = ? ORDER BY place LIMIT ? OFFSET ?',
        groupID,
        Math.min(count, 200),
        offset,
      );
      // With 250 members, an offset of 200 and 50 rows, the sum reaches 250 and the list is
      // complete. A count over 200 is cut to 200, so callers must go on from the number of rows
      // received.
      const isCompleted = offset + rows.length >= membership.memberIDs(groupID).length;
      return { memberList: rows.map(toMember), isCompleted };
    },
    memberProfiles(user: string, groupID: string, users: readonly string[]): GroupMember[] {
      rowOf(groupID);
      // Strangers may learn only whether they themselves are in it.
      const isInside = !!memberRow(groupID, user);
      // Keeps the order asked for; people who are not in the group are left out of the result.
      return users
        .filter((other) => isInside || other === user)
        .flatMap((other) => memberRow(groupID, other) ?? [])
        .map(toMember);
    },

    add(user: string, groupID: string, users: readonly string[]): AddedMembers {
      return journal.change(() => {
        const { role } = requireRole(groupID, user, () => true);
        // Because the inviter's role counts, the same group can be open to an admin's invitation
        // and ask for consent to a member's.
        const way = entrance(rowOf(groupID).inviteOption, role);
        if (way === 'closed') refuse('notAllowed', 'This group takes no invitations');
        const answer: AddedMembers = {
          successUserIDList: [],
          failureUserIDList: [],
          existedUserIDList: [],
          overLimitUserIDList: [],
          memberList: [],
        };
        // Counted down by hand because the member rows are written after the loop. With 1999
        // members and two newcomers, the first gets in and the second is over the limit.
        let free = MOST_MEMBERS - membership.memberIDs(groupID).length;
        // The set drops repeated names and the first matching case wins, so a person ends up with
        // one outcome.
        for (const other of new Set(users)) {
          if (!people.profileOf(other)) answer.failureUserIDList.push(other);
          else if (memberRow(groupID, other)) answer.existedUserIDList.push(other);
          else if (free <= 0) answer.overLimitUserIDList.push(other);
          else if (way === 'ask') {
            // A request takes up no room, so `free` is not lowered.
            ask(groupID, user, other, '');
            answer.memberList.push({ userID: other, result: 3 });
          } else {
            free -= 1;
            answer.successUserIDList.push(other);
            answer.memberList.push({ userID: other, result: 1 });
          }
        }
        if (answer.successUserIDList.length > 0) {
          enter(groupID, answer.successUserIDList);
          tip(groupID, user, TYPES.GRP_TIP_MBR_JOIN, answer.successUserIDList);
        }
        return answer;
      });
    },

    remove(user: string, groupID: string, users: readonly string[]) {
      journal.change(() => {
        const mine = requireRole(groupID, user, looksAfterGroup);
        // Roles are checked before the first write, so one person of equal or higher rank stops
        // the whole removal. People who are not members are passed over.
        const removed = users.filter((other) => {
          const row = memberRow(groupID, other);
          if (row && !outranks(mine.role, row.role)) {
            refuse('notAllowed', 'Your role in this group does not allow this');
          }
          return row !== undefined;
        });
        if (removed.length === 0) return;
        // Posted before `leave`, which deletes the rows that the name cards come from.
        tip(groupID, user, TYPES.GRP_TIP_MBR_KICKED_OUT, removed);
        leave(groupID, removed);
      });
    },

    setRole(user: string, { groupID, userID, role }: ServiceCalls['setMemberRole']['request']) {
      journal.change(() => {
        requireRole(groupID, user, (mine) => mine === 'Owner');
        const row =
          memberRow(groupID, userID) ?? refuse('notMember', 'This person is not in the group');
        // Ownership moves through `changeOwner`, which changes both people together; here an owner
        // can be neither made nor unmade.
        if (role === 'Owner' || row.role === 'Owner') refuse('badRequest', 'A group has one owner');
        if (row.role === role) return;
        store.run(
          'UPDATE im_members SET role = ? WHERE groupID = ? AND user = ?',
          role,
          groupID,
          userID,
        );
        const kind =
          role === 'Admin' ? TYPES.GRP_TIP_MBR_SET_ADMIN : TYPES.GRP_TIP_MBR_CANCELED_ADMIN;
        tip(groupID, user, kind, [userID]);
        membersChanged(groupID, [userID]);
      });
    },

    mute(user: string, { groupID, userID, muteTime }: ServiceCalls['muteMember']['request']) {
      journal.change(() => {
        const mine = requireRole(groupID, user, looksAfterGroup);
        const row =
          memberRow(groupID, userID) ?? refuse('notMember', 'This person is not in the group');
        // An admin can mute members but neither the owner nor another admin, and nobody can mute
        // themselves.
        if (!outranks(mine.role, row.role))
          refuse('notAllowed', 'Your role in this group does not allow this');
        // A duration is stored as an end time: 600 seconds at 1000 gives 1600. Zero or less stores
        // 0 and so lifts the mute.
        const muteUntil = muteTime > 0 ? journal.now() + muteTime : 0;
        store.run(
          'UPDATE im_members SET muteUntil = ? WHERE groupID = ? AND user = ?',
          muteUntil,
          groupID,
          userID,
        );
        tip(groupID, user, TYPES.GRP_TIP_MBR_PROFILE_UPDATED, [userID], { muteTime });
        membersChanged(groupID, [userID]);
      });
    },

    setNameCard(user: string, groupID: string, userID: string, nameCard: string) {
      journal.change(() => {
        // People may change their own card; for somebody else's it takes an owner or admin.
        requireRole(groupID, user, (role) => userID === user || looksAfterGroup(role));
        store.run(
          'UPDATE im_members SET nameCard = ? WHERE groupID = ? AND user = ?',
          nameCard,
          groupID,
          userID,
        );
        membersChanged(groupID, [userID]);
      });
    },

    applications(user: string): GroupApplication[] {
      // An answered request is deleted, so a row found here is still open. `messageKey` is the
      // row's id as text, and `answerApplication` turns it back into a number.
      return store
        .all<ApplicationRow & { name: string }>(
          `SELECT a.*, g.name FROM im_members m JOIN im_group_applications a ON a.groupID = m.groupID
           JOIN im_groups g ON g.id = m.groupID
           WHERE m.user = ? AND m.role IN ('Owner', 'Admin') ORDER BY a.time DESC`,
          user,
        )
        .map((row) => ({
          groupID: row.groupID,
          groupName: row.name,
          applicant: row.applicant,
          applicantNick: people.faceOf(row.applicant).nick,
          userID: row.invitee || row.applicant,
          toUser: row.invitee,
          applicationType: row.invitee ? 2 : 0,
          note: row.note,
          messageKey: String(row.id),
          addTime: row.time,
          handleStatus: 0,
        }));
    },

    answerApplication(user: string, request: ServiceCalls['handleGroupApplication']['request']) {
      journal.change(() => {
        const { groupID, messageKey, handleAction } = request;
        requireRole(groupID, user, looksAfterGroup);
        // The group must match as well as the id, because the role was checked for this group
        // alone.
        const asked =
          store.get<ApplicationRow>(
            'SELECT * FROM im_group_applications WHERE id = ? AND groupID = ?',
            Number(messageKey),
            groupID,
          ) ?? refuse('badRequest', 'This request is answered already');
        // Goes with either answer; a rejection does nothing beyond this and posts no tip.
        store.run('DELETE FROM im_group_applications WHERE id = ?', asked.id);
        const newcomer = asked.invitee || asked.applicant;
        // The person may have come in another way meanwhile and must not be inserted again.
        if (handleAction === 'Agree' && !memberRow(groupID, newcomer)) {
          enter(groupID, [newcomer]);
          // For an invitation the tip names the inviter as operator, for a request the newcomer.
          tip(groupID, asked.invitee ? asked.applicant : newcomer, TYPES.GRP_TIP_MBR_JOIN, [
            newcomer,
          ]);
        }
      });
    },

    settings(groupID: string): GroupSettings {
      const row = rowOf(groupID);
      return {
        allowViewMemberProfile: row.allowViewMemberProfile === 1,
        allowMemberContact: row.allowMemberContact === 1,
        announcement: row.announcement ? (JSON.parse(row.announcement) as GroupAnnouncement) : null,
      };
    },

    /** An announcement is told in the group as a card; an empty one clears it. */
    changeSettings(
      user: string,
      groupID: string,
      change: {
        allowViewMemberProfile?: boolean;
        allowMemberContact?: boolean;
        announcement?: { content: string; mentionAll: boolean };
      },
    ): GroupSettings {
      return journal.change(() => {
        requireRole(groupID, user, looksAfterGroup);
        const present = groups.settings(groupID);
        const { announcement: given, ...flags } = change;
        // Flags left out of the change keep their present values.
        const next = { ...present, ...flags };
        const updatedAt = new Date().toISOString();
        if (given) {
          // Text of nothing but blanks counts as empty and clears the announcement.
          const content = given.content.trim();
          next.announcement = content
            ? { content, mentionAll: given.mentionAll, updatedAt, updatedBy: user }
            : null;
        }
        // Null is passed on as it is, so a cleared announcement is stored as SQL null and not as
        // the text "null".
        store.run(
          'UPDATE im_groups SET allowViewMemberProfile = ?, allowMemberContact = ?, announcement = ? WHERE id = ?',
          Number(next.allowViewMemberProfile),
          Number(next.allowMemberContact),
          next.announcement && JSON.stringify(next.announcement),
          groupID,
        );
        // Changed flags alone post no message, while a given announcement is posted even if its
        // text is the same as before.
        if (given) {
          // The card carries the announcement itself as JSON, with an empty one in place of null
          // when it was cleared.
          const card = {
            businessID: 'vorna_group_announcement',
            groupId: groupID,
            action: next.announcement ? 'updated' : 'cleared',
            updatedAt,
            announcement: next.announcement ?? {
              content: '',
              mentionAll: false,
              updatedAt,
              updatedBy: user,
            },
          };
          messages.toGroup(user, groupID, {
            type: TYPES.MSG_CUSTOM,
            payload: { data: JSON.stringify(card), description: '', extension: '' },
            ...(next.announcement?.mentionAll && { atUserList: [TYPES.MSG_AT_ALL] }),
          });
        }
        // Gives the group a new revision even if nothing but flags has changed.
        touch(groupID);
        return next;
      });
    },
  };
  return groups;
}
export type Groups = ReturnType<typeof createGroups>;
