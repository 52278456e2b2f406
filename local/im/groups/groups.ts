/*
 * Founds, lists, updates, hands over and dissolves groups, and joins these calls with those for
 * members, settings and applications in one object. A change runs inside `journal.change`: it
 * first checks the caller and the limits, then writes the rows, and then posts a tip or reports
 * the change. The methods build on each other through `groups`: `forget` hands a group over before
 * it quits, and `quit` dissolves a group when the last member goes.
 */
import { randomBytes } from 'node:crypto';
import { isAllowedName } from '@/local/accounts/personNames';
import { createRateLimit } from '@/local/api/rateLimit';
import { TYPES } from '@/platform/im/constants';
import type { Group } from '@/platform/im/models/groups';
import type { ServiceCalls, ServiceEvent } from '@/platform/im/protocol';
import type { Delivery } from '@/local/im/messages/delivery';
import type { Friends } from '@/local/im/people/friends';
import type { ServiceContext } from '@/local/im/serviceContext';
import { createGroupApplications } from './groupApplications';
import { createGroupBook, MOST_MEMBERS, type GroupRow } from './groupBook';
import { createGroupMembers } from './groupMembers';
import { defaultOptions, mayChange } from './groupRules';
import { createGroupSettings } from './groupSettings';
import { refuse } from '@/local/im/imError';
import type { Membership } from './membership';
import { SYSTEM_USER, type Profiles } from '@/local/im/people/profiles';
import type { ConversationSides } from '@/local/im/messages/conversationSides';

const MOST_FOUND = 30;

/** Groups from their founding to their end. */
export function createGroups(
  context: ServiceContext,
  profiles: Profiles,
  friends: Friends,
  membership: Membership,
  sides: ConversationSides,
  delivery: Delivery,
) {
  const { store, journal, connections } = context;
  // The order matters: applications need the book, and members need both.
  const book = createGroupBook(context, profiles, membership, sides, delivery);
  const applications = createGroupApplications(context, profiles, friends, membership, book);
  const members = createGroupMembers(context, profiles, friends, membership, book, applications);
  const settings = createGroupSettings(context, delivery, book);

  // Counts per group and not per person, and is shared by `update` and `changeOwner`, so handing a
  // group back and forth between two people uses up one limit.
  const mayUpdate = createRateLimit(20, 60_000);
  /** Limits new groups: thousands of them would make every reading of a person's groups slow. */
  const mayFound = createRateLimit(30, 3_600_000);

  /** Refuses invisible names and those that pass for Vorna's own; only the system user may take them. */
  const requireFreeName = (name: string, user: string) => {
    if (user !== SYSTEM_USER && !isAllowedName(name)) refuse('badRequest', 'Choose another name');
  };

  // Joins through the present members, so a group the user has left doesn't appear here, however
  // recently it changed.
  const groupsOf = (user: string, changedSince: number) =>
    store
      .all<GroupRow>(
        'SELECT g.* FROM im_members m JOIN im_groups g ON g.id = m.groupID WHERE m.user = ? AND g.rev > ?',
        user,
        changedSince,
      )
      .map((row) => book.toGroup(row, user));

  // Checks nothing, so callers must have made sure that `from` is the owner and `to` a member. The
  // owner is recorded twice, as a role in the member's row and in the group's row, and both have
  // to change together.
  const handOver = (groupID: string, from: string, to: string) => {
    book.changeMember(groupID, from, 'role', 'Member');
    book.changeMember(groupID, to, 'role', 'Owner');
    store.run('UPDATE im_groups SET owner = ? WHERE id = ?', to, groupID);
    book.tip({
      groupID,
      operator: from,
      operationType: TYPES.GRP_TIP_GRP_PROFILE_UPDATED,
      users: [to],
      newGroupProfile: { ownerID: to },
    });
  };

  const groups = {
    ...members,
    ...settings,
    applications: applications.applications,
    answerApplication: applications.answerApplication,

    of: (user: string): Group[] => groupsOf(user, 0),
    changedSince(user: string, known: number): ServiceEvent[] {
      const changed = groupsOf(user, known);
      if (changed.length === 0) return [];
      // For each changed group this also reports its members, with an empty list because it isn't
      // known here who changed.
      const members = changed.map(({ groupID }) => ({
        type: 'members' as const,
        groupID,
        userIDList: [],
      }));
      return [{ type: 'groups', changed }, ...members];
    },
    // Doesn't ask for membership, so outsiders get a profile too. `book.toGroup` is told who
    // reads.
    get: (user: string, groupID: string): Group => book.toGroup(book.require(groupID), user),

    /** Finds any group by id or whole name, also a private one, as its owner sees it. */
    named(name: string): Group | undefined {
      const row = store.get<GroupRow>('SELECT * FROM im_groups WHERE id = ?1 OR name = ?1', name);
      return row && book.toGroup(row, row.owner);
    },

    /** Finds groups by id or a part of the name; private ones are left out. */
    find(user: string, keyword: string): Group[] {
      const wanted = keyword.trim();
      // A blank keyword would become the pattern `%%`, which matches every name.
      if (!wanted) return [];
      // The id has to match as a whole, the name only in part. Wildcards in the keyword are
      // escaped: '0% t' becomes `%0\% t%` and finds '100% Trip'.
      return store
        .all<GroupRow>(
          `SELECT * FROM im_groups WHERE type != 'Private' AND (id = ? OR name LIKE ? ESCAPE '\\') LIMIT ?`,
          wanted,
          `%${wanted.replace(/[\\%_]/g, '\\$&')}%`,
          MOST_FOUND,
        )
        .map((row) => book.toGroup(row, user));
    },

    create(user: string, request: ServiceCalls['createGroup']['request']): Group {
      return journal.change(() => {
        // Five random bytes give an id of ten hex digits. An empty `groupID` counts as none given.
        const groupID = request.groupID || randomBytes(5).toString('hex').toUpperCase();
        // Ids of dissolved groups stay taken: former members still have their messages.
        if (sides.hasBeenGroup(groupID)) refuse('groupIdTaken', 'This group id is taken');
        profiles.requireUnmuted(user);
        profiles.requirePortrait(request.avatar);
        // A blank name falls back to the founder's nick, which then has to pass the same check as
        // a chosen name.
        const name = request.name.trim() || profiles.nameAndAvatarOf(user).nick;
        requireFreeName(name, user);
        // Comes last among the checks, so a request refused for its name or picture uses up
        // nothing of the limit.
        if (user !== SYSTEM_USER && !mayFound(user))
          refuse('tooOften', 'Too many new groups. Try again later.');
        const options = defaultOptions(request.type);
        store.run(
          `INSERT INTO im_groups (id, conversation, type, name, avatar, introduction, notification, owner,
             joinOption, inviteOption, createTime, rev) VALUES (?, ?, ?, ?, ?, ?, '', ?, ?, ?, ?, ?)`,
          groupID,
          sides.ofGroup(groupID).id,
          request.type,
          name,
          request.avatar ?? '',
          request.introduction ?? '',
          user,
          request.joinOption ?? options.joinOption,
          request.inviteOption ?? options.inviteOption,
          journal.now(),
          journal.next(),
        );
        // The founder enters first and alone, since the role applies to everybody in the call.
        book.enter(groupID, [user], 'Owner');
        // The set drops people named twice. The founder is taken out because they are already in.
        const wanted = new Set((request.memberList ?? []).map(({ userID }) => userID));
        wanted.delete(user);
        // People who don't exist or don't let this user invite them are dropped without an error.
        // One place of `MOST_MEMBERS` is taken by the founder.
        const invited = [...wanted]
          .filter((other) => profiles.exists(other) && friends.letsBeInvited(other, user))
          .slice(0, MOST_MEMBERS - 1);
        if (invited.length > 0) book.enter(groupID, invited);
        // With nobody invited, the tip names the founder, so a new chat still starts with one.
        const users = invited.length > 0 ? invited : [user];
        book.tip({ groupID, operator: user, operationType: TYPES.GRP_TIP_MBR_JOIN, users });
        return groups.get(user, groupID);
      });
    },

    /** Takes a deleted account out of its groups; those it owned go to the longest-standing admin, else member. */
    forget(user: string) {
      journal.change(() => {
        for (const { groupID, ownerID } of groups.of(user)) {
          const others = membership.memberIDs(groupID).filter((member) => member !== user);
          const isAdmin = (member: string) =>
            membership.standing(groupID, member)?.role === 'Admin';
          // With the members Anna (owner), Bo and Cleo (admin), Cleo inherits; without an admin it
          // would be Bo.
          const heir = others.find(isAdmin) ?? others[0];
          // Has to come before `quit`, which refuses an owner while others remain. Without an heir
          // the user is alone, and `quit` dissolves the group.
          if (ownerID === user && heir) handOver(groupID, user, heir);
          groups.quit(user, groupID);
        }
        store.run('DELETE FROM im_group_applications WHERE applicant = ?1 OR invitee = ?1', user);
      });
    },

    quit(user: string, groupID: string) {
      journal.change(() => {
        const { mine } = book.allowed(groupID, user);
        const isAlone = membership.memberIDs(groupID).length === 1;
        // `book.allowed` has let the user pass as a member, so a single member is the user. An
        // owner can't quit while others remain, so the last one left has the role that `dismiss`
        // asks for.
        if (isAlone) return groups.dismiss(user, groupID);
        if (mine.role === 'Owner') refuse('notAllowed', 'Hand the group over before you leave it');
        const operationType = TYPES.GRP_TIP_MBR_QUIT;
        // Posted while the user is still a member, so it falls within the time they can read.
        book.tip({ groupID, operator: user, operationType, users: [user] });
        book.leave(groupID, [user]);
      });
    },

    dismiss(user: string, groupID: string) {
      journal.change(() => {
        const { group } = book.allowed(groupID, user, (role) => role === 'Owner');
        // Taken before the rows are deleted, because afterwards nobody could tell whom to inform.
        const present = [...membership.memberIDs(groupID)];
        for (const member of present) {
          // Whoever dissolves the group gets no ending; for the others the conversation is marked
          // as dissolved.
          sides.leaveGroup(member, groupID, member === user ? undefined : 'dissolved');
        }
        store.run('DELETE FROM im_members WHERE groupID = ?', groupID);
        store.run('DELETE FROM im_group_applications WHERE groupID = ?', groupID);
        store.run('DELETE FROM im_mutes WHERE groupID = ?', groupID);
        store.run('DELETE FROM im_groups WHERE id = ?', groupID);
        membership.changed(groupID);
        // Runs after the change. It relies on the members and the conversation read above, since
        // the group no longer exists by then.
        journal.afterwards(() => {
          for (const member of present) {
            connections.conversationChanged(member, group.conversation, present.length);
          }
        });
      });
    },

    update(user: string, change: ServiceCalls['updateGroup']['request']): Group {
      return journal.change(() => {
        const { groupID, name, avatar, introduction, notification, joinOption, inviteOption } =
          change;
        // Every given field must be allowed, and a single forbidden one refuses the whole change:
        // the owner of a Private group who sends a name together with a joinOption changes
        // neither.
        const { group, mine } = book.allowed(
          groupID,
          user,
          (role, type) =>
            (joinOption === undefined || mayChange('joinOption', type, role)) &&
            (inviteOption === undefined || mayChange('inviteOption', type, role)) &&
            ([name, avatar, introduction, notification].every((field) => field === undefined) ||
              mayChange('profile', type, role)),
        );
        profiles.requirePortrait(avatar);
        // Only a different name is checked, so saving the other fields along with the present name
        // still works.
        if (name && name !== group.name) requireFreeName(name, user);
        // All members read a group's name and texts, so muted people can't change them.
        book.requireUnmutedMember(mine);
        if (!mayUpdate(groupID)) refuse('tooOften', 'Too many changes. Wait a minute.');
        // With `??` only a missing field keeps its stored value. An empty notification counts as
        // given and clears the old one.
        store.run(
          `UPDATE im_groups SET name = ?, avatar = ?, introduction = ?, notification = ?, joinOption = ?,
             inviteOption = ? WHERE id = ?`,
          name ?? group.name,
          avatar ?? group.avatar,
          introduction ?? group.introduction,
          notification ?? group.notification,
          joinOption ?? group.joinOption,
          inviteOption ?? group.inviteOption,
          groupID,
        );
        // Only a new name or a new, non-empty notification is worth a tip. A changed picture or
        // introduction, or a cleared notification, goes out through `book.changed` alone.
        const newGroupProfile = {
          ...(name && name !== group.name && { name }),
          ...(notification && notification !== group.notification && { notification }),
        };
        if (Object.keys(newGroupProfile).length > 0) {
          const operationType = TYPES.GRP_TIP_GRP_PROFILE_UPDATED;
          book.tip({ groupID, operator: user, operationType, newGroupProfile });
        }
        book.changed(groupID);
        return groups.get(user, groupID);
      });
    },

    changeOwner(user: string, groupID: string, newOwner: string) {
      journal.change(() => {
        book.allowed(groupID, user, (role, type) => mayChange('owner', type, role));
        book.requireMember(groupID, newOwner);
        // Handing the group to oneself does nothing. Without this line it would use up the limit
        // and post a tip about no change.
        if (newOwner === user) return;
        if (!mayUpdate(groupID)) refuse('tooOften', 'Too many changes. Wait a minute.');
        handOver(groupID, user, newOwner);
      });
    },
  };
  return groups;
}
export type Groups = ReturnType<typeof createGroups>;
