/*
 * Keeps a row for each person who waits for approval, whether they asked themselves or a member
 * invited them, until a leader of the group answers. Asking stores the row and, the first time,
 * notifies the leaders. The list hands them the row's id as `messageKey`, and the answer comes
 * back with it. Agreeing passes the newcomer to the group book, which writes the membership; an
 * accepted or rejected request loses its row.
 */
import { TYPES } from '@/platform/im/constants';
import type { GroupApplication } from '@/platform/im/models/groups';
import type { ServiceCalls } from '@/platform/im/protocol';
import type { Friends } from '@/local/im/people/friends';
import type { ServiceContext } from '@/local/im/serviceContext';
import { MOST_MEMBERS, type GroupBook } from './groupBook';
import { looksAfterGroup } from './groupRules';
import { refuse } from '@/local/im/imError';
import type { Membership } from './membership';
import type { Profiles } from '@/local/im/people/profiles';

interface ApplicationRow {
  id: number;
  groupID: string;
  applicant: string;
  /** The person whom a member invites; empty for a request of one's own. */
  invitee: string;
  note: string;
  /**
   * When this was last asked, since asking again overwrites it.
   */
  time: number;
}

/** People who wait until an owner or admin lets them into a group. */
export function createGroupApplications(
  { store, journal, connections }: ServiceContext,
  profiles: Profiles,
  friends: Friends,
  membership: Membership,
  book: GroupBook,
) {
  return {
    ask(groupID: string, applicant: string, { invitee = '', note = '' }) {
      // Has to be read before the insert, after which the row is there in any case. It decides
      // whether the leaders get a notice.
      const isKnown = store.get(
        'SELECT 1 AS found FROM im_group_applications WHERE groupID = ? AND applicant = ? AND invitee = ?',
        groupID,
        applicant,
        invitee,
      );
      // Asking again keeps the row and its id, so a `messageKey` handed out earlier still finds
      // it, while the new time moves the request up in the list.
      store.run(
        `INSERT INTO im_group_applications (groupID, applicant, invitee, note, time) VALUES (?, ?, ?, ?, ?)
         ON CONFLICT DO UPDATE SET note = excluded.note, time = excluded.time`,
        groupID,
        applicant,
        invitee,
        // Muted people may still ask, but their note is left out.
        profiles.hasVoice(applicant) ? note : '',
        journal.now(),
      );
      if (isKnown) return;
      const isInvitation = invitee !== '';
      book.notice(
        groupID,
        applicant,
        isInvitation ? TYPES.GRP_NOTICE_INVITE_APPLICATION : TYPES.GRP_NOTICE_JOIN_APPLICATION,
      );
    },

    /** The open requests to all groups that this person owns or administers. */
    applications: (user: string): GroupApplication[] =>
      store
        .all<ApplicationRow & { name: string }>(
          `SELECT a.*, g.name FROM im_members m
           JOIN im_group_applications a ON a.groupID = m.groupID
           JOIN im_groups g ON g.id = m.groupID
           WHERE m.user = ? AND m.role IN ('Owner', 'Admin') ORDER BY a.time DESC`,
          user,
        )
        .map((row) => ({
          groupID: row.groupID,
          groupName: row.name,
          applicant: row.applicant,
          applicantNick: profiles.nameAndAvatarOf(row.applicant).nick,
          userID: row.invitee || row.applicant,
          ...profiles.nameAndAvatarOf(row.invitee || row.applicant),
          toUser: row.invitee,
          applicationType: row.invitee ? 2 : 0,
          note: row.note,
          messageKey: String(row.id),
          addTime: row.time,
          handleStatus: 0,
        })),

    answerApplication(user: string, request: ServiceCalls['handleGroupApplication']['request']) {
      journal.change(() => {
        const { groupID, messageKey, handleAction } = request;
        book.allowed(groupID, user, looksAfterGroup);
        // The group must match as well as the id, or a leader of one group could answer a request
        // to another by sending its id.
        const asked =
          store.get<ApplicationRow>(
            'SELECT * FROM im_group_applications WHERE id = ? AND groupID = ?',
            Number(messageKey),
            groupID,
          ) ?? refuse('badRequest', 'This request is answered already');
        // If ann invites bob, bob enters; if ann asks for herself, `invitee` is empty and ann
        // enters.
        const newcomer = asked.invitee || asked.applicant;
        // Checked again here because the invitee's wishes may have changed while the request
        // waited. A request of one's own needs no such consent.
        const isWilling = !asked.invitee || friends.letsBeInvited(newcomer, asked.applicant);
        if (handleAction === 'Agree' && !isWilling) {
          refuse('notAllowed', 'This person takes no invitations any more');
        }
        if (handleAction === 'Agree' && !book.memberOf(groupID, newcomer)) {
          // At 9,999 members one more may enter. At 10,000 the refusal comes before the delete, so
          // the request stays open.
          if (membership.memberIDs(groupID).length >= MOST_MEMBERS) {
            refuse('notAllowed', 'This group is full');
          }
          book.enter(groupID, [newcomer]);
          const operationType = TYPES.GRP_TIP_MBR_JOIN;
          book.tip({ groupID, operator: asked.applicant, operationType, users: [newcomer] });
        }
        // `enter` already settles the newcomer's requests, so this matters when the answer is no
        // or the person has become a member in the meantime.
        store.run('DELETE FROM im_group_applications WHERE id = ?', asked.id);
        if (handleAction === 'Agree') return;
        // Nobody comes in, but the other admins still show the request.
        journal.afterwards(() => {
          for (const leader of book.leadersOf(groupID)) {
            connections.tell(leader, () => ({ type: 'members', groupID, userIDList: [newcomer] }));
          }
        });
      });
    },
  };
}
export type GroupApplications = ReturnType<typeof createGroupApplications>;
