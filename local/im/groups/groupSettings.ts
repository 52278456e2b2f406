/*
 * Reads and changes the two member permissions and the announcement that are stored in a group's
 * row. Members may read them, and only an owner or admin may change them. A change runs inside
 * `journal.change`: it lays the given fields over the stored ones, posts a card if the
 * announcement is news, then writes the row and reports the group as changed.
 */
import { createRateLimit } from '@/local/api/rateLimit';
import { refuse } from '@/local/im/imError';
import { TYPES } from '@/platform/im/constants';
import type { Delivery } from '@/local/im/messages/delivery';
import type { ServiceContext } from '@/local/im/serviceContext';
import type { GroupBook } from './groupBook';
import { looksAfterGroup } from './groupRules';
import { SYSTEM_USER } from '@/local/im/people/profiles';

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

/**
 * The time and author of an announcement can't be given, since `changeSettings` fills them in. A
 * field that is left out keeps its stored value.
 */
export type GroupSettingsChange = Partial<Omit<GroupSettings, 'announcement'>> & {
  announcement?: Pick<GroupAnnouncement, 'content' | 'mentionAll'>;
};

/** The permissions of a group's members, and its announcement. */
export function createGroupSettings(
  { store, journal }: ServiceContext,
  delivery: Delivery,
  book: GroupBook,
) {
  /** Limits announcements, since Vorna posts each one to everybody in the group. */
  const mayAnnounce = createRateLimit(10, 60_000);

  // The row holds the flags as 1 or 0 and the announcement as JSON text, where null means there is
  // none.
  const settings = (groupID: string): GroupSettings => {
    const row = book.require(groupID);
    return {
      allowViewMemberProfile: row.allowViewMemberProfile === 1,
      allowMemberContact: row.allowMemberContact === 1,
      announcement: row.announcement ? (JSON.parse(row.announcement) as GroupAnnouncement) : null,
    };
  };

  /** Posts the changed announcement as a card in the chat. */
  const tellAnnouncement = (user: string, groupID: string, announcement: GroupAnnouncement) => {
    const card = {
      businessID: 'vorna_group_announcement',
      groupId: groupID,
      action: announcement.content ? 'updated' : 'cleared',
      updatedAt: announcement.updatedAt,
      announcement,
    };
    // Spreading `false` adds nothing, so `atUserList` exists only when everybody is to be called.
    const draft = {
      type: TYPES.MSG_CUSTOM,
      payload: { data: JSON.stringify(card), description: '', extension: '' },
      ...(announcement.mentionAll && { atUserList: [TYPES.MSG_AT_ALL] }),
    };
    delivery.toGroup(SYSTEM_USER, groupID, draft, { hasRead: false, by: user });
  };

  return {
    /** The settings of a group; refused to people outside it. */
    settings(user: string, groupID: string): GroupSettings {
      book.allowed(groupID, user);
      // Calls the helper above and not this method, which takes the user first.
      return settings(groupID);
    },
    /** An empty announcement clears it. */
    changeSettings(user: string, groupID: string, change: GroupSettingsChange): GroupSettings {
      return journal.change(() => {
        const { mine } = book.allowed(groupID, user, looksAfterGroup);
        const { announcement: given, ...flags } = change;
        const before = settings(groupID);
        const next = { ...before, ...flags };
        const content = given?.content.trim() ?? '';
        // An unchanged announcement posts no card: earlier versions of the app save it again when the answer was lost.
        const isNews =
          content !== (before.announcement?.content ?? '') ||
          (content !== '' && given?.mentionAll !== before.announcement?.mentionAll);
        // A change of flags alone leaves `given` undefined and `content` empty, which differs from
        // a stored text and makes `isNews` true. Without the test of `given`, such a change would
        // clear the announcement.
        if (given && isNews) {
          // Only an announcement needs an unmuted author; a muted admin can still change the
          // flags.
          book.requireUnmutedMember(mine);
          if (!mayAnnounce(groupID)) refuse('tooOften', 'Too many announcements. Wait a minute.');
          const { nameCard, nick } = book.toMember(mine);
          const announcement = {
            content,
            mentionAll: content !== '' && given.mentionAll,
            updatedAt: new Date(journal.now() * 1000).toISOString(),
            updatedBy: nameCard || nick,
          };
          // Clearing stores null, but the card still gets the object, so that it carries who
          // cleared the announcement and when.
          next.announcement = content ? announcement : null;
          tellAnnouncement(user, groupID, announcement);
        }
        store.run(
          'UPDATE im_groups SET allowViewMemberProfile = ?, allowMemberContact = ?, announcement = ? WHERE id = ?',
          Number(next.allowViewMemberProfile),
          Number(next.allowMemberContact),
          next.announcement && JSON.stringify(next.announcement),
          groupID,
        );
        book.changed(groupID);
        return next;
      });
    },
  };
}
