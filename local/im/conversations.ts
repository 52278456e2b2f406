/*
 * Keeps a conversation as one shared row plus one view row for each person in it, and turns the
 * two into the entry that a phone shows. The shared row tells how far the messages have got, a
 * view how far its owner has read, cleared or deleted; unread counts and the place in the list
 * come from comparing them. Updates of a view pass through `change`, which takes a new revision
 * from the journal and queues a signal to the owner's lines. `changedSince` uses these revisions
 * to find what a phone has missed.
 */
import type { Store } from '@/local/store/database';
import { TYPES, type GroupType, type MessageType, type RemindType } from '@/platform/im/constants';
import type { MessagePayloads } from '@/platform/im/models';
import type { ServiceConversation, ServiceEvent } from '@/platform/im/protocol';
import { refuse } from './imError';
import type { Journal } from './journal';
import type { Lines } from './lines';
import type { People } from './people';

/**
 * The key is "GROUP" plus the group id, or the two user ids sorted and joined with a colon, so
 * that a pair shares one row.
 */
export interface ConversationRow {
  id: number;
  key: string;
  lastSeq: number;
  /**
   * Unread numbers are measured against this total: it minus the view's `readCounted`, not a
   * difference of `seq` values.
   */
  counted: number;
  rev: number;
}

/** One person's side of a conversation. */
export interface ViewRow {
  user: string;
  conversation: number;
  /** The other person, or the group. */
  peer: string;
  isGroup: number;
  readSeq: number;
  readCounted: number;
  /**
   * Messages up to and including this `seq` are passed over when the last visible message is
   * sought.
   */
  clearedSeq: number;
  isListed: number;
  /**
   * The value of `lastSeq` when the person removed the conversation; a later message brings it
   * back into the list.
   */
  deletedSeq: number;
  /**
   * Null while the person takes part; after leaving a group, the last `seq` that they may still
   * see.
   */
  untilSeq: number | null;
  isPinned: number;
  isMarked: number;
  remindType: RemindType;
  rev: number;
}

export interface MessageRow {
  conversation: number;
  seq: number;
  id: string;
  sender: string;
  time: number;
  type: MessageType;
  payload: string;
  cloudCustomData: string;
  atUserList: string | null;
  revoker: string | null;
  bornRev: number;
  rev: number;
}

type ListedRow = ViewRow & { lastSeq: number; counted: number };

const LISTED = `SELECT v.*, c.lastSeq, c.counted FROM im_views v JOIN im_conversations c ON c.id = v.conversation`;

export const conversationIDOf = ({ isGroup, peer }: Pick<ViewRow, 'isGroup' | 'peer'>) =>
  (isGroup ? 'GROUP' : 'C2C') + peer;

/**
 * Splits the id by its prefix: "GROUP12" gives the group "12", "C2Cann" the person "ann". An id
 * with neither prefix is refused.
 */
export function readConversationID(conversationID: string): { isGroup: boolean; peer: string } {
  if (conversationID.startsWith('GROUP')) return { isGroup: true, peer: conversationID.slice(5) };
  if (conversationID.startsWith('C2C')) return { isGroup: false, peer: conversationID.slice(3) };
  return refuse('badRequest', `"${conversationID}" names no conversation`);
}

/** Who talks with whom, what is read, pinned and muted, and how it looks in the list. */
export function createConversations(store: Store, journal: Journal, lines: Lines, people: People) {
  const byKey = (key: string) =>
    store.get<ConversationRow>('SELECT * FROM im_conversations WHERE key = ?', key);
  const byID = (id: number) =>
    store.get<ConversationRow>('SELECT * FROM im_conversations WHERE id = ?', id);
  // After an insert it calls itself once more, because the new id and the default columns have to
  // be read back from the database.
  const create = (key: string): ConversationRow => {
    const known = byKey(key);
    if (known) return known;
    store.run('INSERT INTO im_conversations (key, rev) VALUES (?, ?)', key, journal.next());
    return create(key);
  };
  const find = (user: string, conversation: number) =>
    store.get<ViewRow>(
      'SELECT * FROM im_views WHERE user = ? AND conversation = ?',
      user,
      conversation,
    );
  // An existing view is left untouched, which lets `joinGroup` call this for somebody who comes
  // back.
  const addView = (user: string, conversation: number, peer: string, isGroup: boolean) =>
    void store.run(
      `INSERT INTO im_views (user, conversation, peer, isGroup, rev) VALUES (?, ?, ?, ?, ?)
       ON CONFLICT DO NOTHING`,
      user,
      conversation,
      peer,
      isGroup ? 1 : 0,
      journal.next(),
    );
  // Sorting makes both directions meet in one conversation: ann with bob and bob with ann both
  // give "ann:bob". Missing views are added for both sides, then a second call reads the result.
  const ofPair = (user: string, peer: string): ViewRow => {
    const { id } = create([user, peer].sort().join(':'));
    const known = find(user, id);
    if (known) return known;
    addView(user, id, peer, false);
    // Somebody who writes to themselves has just the one view.
    if (peer !== user) addView(peer, id, user, false);
    return ofPair(user, peer);
  };
  // `set` goes into the SQL as text, so it must be fixed text from this code, with the data in
  // `values` in the order of its question marks. The revision and the two keys are filled in after
  // them.
  const change = (view: ViewRow, set: string, ...values: (string | number | null)[]) => {
    store.run(
      `UPDATE im_views SET ${set}, rev = ? WHERE user = ? AND conversation = ?`,
      ...values,
      journal.next(),
      view.user,
      view.conversation,
    );
    journal.afterwards(() => lines.conversationChanged(view.user, view.conversation));
  };

  /** The newest message that this person still sees. */
  const lastMessage = (view: ListedRow): MessageRow | undefined =>
    store.get<MessageRow>(
      `SELECT * FROM im_messages m WHERE conversation = ?1 AND seq <= ?2 AND seq > ?3
         AND NOT EXISTS (SELECT 1 FROM im_hidden h WHERE h.user = ?4 AND h.conversation = ?1 AND h.seq = m.seq)
       ORDER BY seq DESC LIMIT 1`,
      view.conversation,
      view.untilSeq ?? view.lastSeq,
      view.clearedSeq,
      view.user,
    );
  // Finds mentions past the read position that name this person or, with "*", everybody; those the
  // person wrote are left out.
  const mentions = (view: ListedRow) =>
    store
      .all<{ seq: number; user: string; sender: string }>(
        `SELECT * FROM im_mentions WHERE conversation = ? AND seq > ? AND user IN (?, '*') AND sender != ?`,
        view.conversation,
        view.readSeq,
        view.user,
        view.user,
      )
      .map(({ seq, user, sender }) => ({ from: sender, sequence: seq, isAtAll: user === '*' }));
  const nameCardOf = (groupID: string, user: string) =>
    store.get<{ nameCard: string }>(
      'SELECT nameCard FROM im_members WHERE groupID = ? AND user = ?',
      groupID,
      user,
    )?.nameCard ?? '';
  // Gives 0 for a group and for a peer without a view, so a message with a positive `seq` does not
  // show as read there.
  const peerReadSeq = (view: ViewRow) =>
    view.isGroup ? 0 : (find(view.peer, view.conversation)?.readSeq ?? 0);

  // Builds the entry as the owner of the view sees it. It runs several queries for one row, so a
  // long list costs accordingly.
  const describe = (view: ListedRow): ServiceConversation => {
    const isGroup = view.isGroup === 1;
    // With 12 counted and 9 read, 3 are unread. A group that the person has left shows 0, and the
    // lower bound keeps the number from going negative.
    const unreadCount = view.untilSeq === null ? Math.max(0, view.counted - view.readCounted) : 0;
    const last = lastMessage(view);
    const group = isGroup
      ? store.get<{ name: string; avatar: string; type: GroupType; memberCount: number }>(
          `SELECT name, avatar, type, (SELECT count(*) FROM im_members WHERE groupID = g.id) AS memberCount
           FROM im_groups g WHERE id = ?`,
          view.peer,
        )
      : undefined;
    return {
      conversationID: conversationIDOf(view),
      type: isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
      unreadCount,
      markList: view.isMarked ? [TYPES.CONV_MARK_TYPE_UNREAD] : [],
      isPinned: view.isPinned === 1,
      isMuted: view.remindType !== TYPES.MSG_REMIND_ACPT_AND_NOTE,
      messageRemindType: view.remindType,
      groupAtInfoList: isGroup && unreadCount > 0 ? mentions(view) : [],
      remark: isGroup ? '' : people.remarkOf(view.user, view.peer),
      ...(group && { groupProfile: { groupID: view.peer, ...group } }),
      ...(!isGroup && { userProfile: people.profileOf(view.peer) }),
      ...(last && {
        lastMessage: {
          lastTime: last.time,
          lastSequence: last.seq,
          fromAccount: last.sender,
          ...people.faceOf(last.sender),
          nameCard: isGroup ? nameCardOf(view.peer, last.sender) : '',
          type: last.type,
          payload: JSON.parse(last.payload) as MessagePayloads[MessageType],
          isRevoked: last.revoker !== null,
          ...(last.revoker !== null && { revoker: last.revoker }),
          isPeerRead: last.seq <= peerReadSeq(view),
          cloudCustomData: last.cloudCustomData,
        },
      }),
    };
  };
  // A group that the person has left is not listed. Otherwise an entry appears if it was put there
  // or has a message newer than its removal: removed at 40, it returns with 41.
  const isInList = (view: ListedRow) =>
    view.untilSeq === null && (view.isListed === 1 || view.lastSeq > view.deletedSeq);

  const conversations = {
    create,
    find,
    ofPair,
    nameCardOf,
    peerReadSeq,
    lastSeq: (conversation: number) => byID(conversation)?.lastSeq ?? 0,

    /** This person's side of a conversation that they name; it need not exist yet between two people. */
    require(user: string, conversationID: string): ViewRow {
      // A group must exist and have a view of this person, while a pair is created on the spot, so
      // this call can write. The profile is checked first so that no rows arise for an unknown
      // person.
      const { isGroup, peer } = readConversationID(conversationID);
      if (isGroup) {
        const known = byKey(`GROUP${peer}`);
        const view = known && find(user, known.id);
        return view ?? refuse('conversationNotFound', 'There is no such conversation');
      }
      if (!people.profileOf(peer)) refuse('conversationNotFound', 'There is no such person');
      return ofPair(user, peer);
    },

    joinGroup(user: string, groupID: string) {
      const { id, lastSeq, counted } = create(`GROUP${groupID}`);
      addView(user, id, groupID, true);
      const view = find(user, id);
      // Who comes (back) in sees what is said from now on.
      if (view) {
        // Moving these marks to the present end hides the earlier messages and starts with nothing
        // unread. Resetting `untilSeq` undoes an earlier `leaveGroup`.
        const set = 'untilSeq = NULL, isListed = 1, clearedSeq = ?, readSeq = ?, readCounted = ?';
        change(view, set, lastSeq, lastSeq, counted);
      }
    },

    leaveGroup(user: string, groupID: string) {
      const conversation = byKey(`GROUP${groupID}`);
      const view = conversation && find(user, conversation.id);
      // The view stays but is frozen at the present end: `isInList` drops it, and `lastMessage`
      // looks no further than this point.
      if (view) change(view, 'untilSeq = ?', conversation.lastSeq);
    },

    list(user: string): ServiceConversation[] {
      return store
        .all<ListedRow>(`${LISTED} WHERE v.user = ?`, user)
        .filter(isInList)
        .map(describe);
    },

    /** Puts it into the list. */
    open(user: string, conversationID: string): ServiceConversation {
      return journal.change(() => {
        const view = conversations.require(user, conversationID);
        // An entry that is listed already gets no new revision, and a group that the person has
        // left stays out of the list.
        if (!view.isListed && view.untilSeq === null) change(view, 'isListed = 1');
        const row = store.get<ListedRow>(
          `${LISTED} WHERE v.user = ? AND v.conversation = ?`,
          user,
          view.conversation,
        );
        return row
          ? describe(row)
          : refuse('conversationNotFound', 'There is no such conversation');
      });
    },

    describeChanged(user: string, changed: ReadonlySet<number>): ServiceEvent {
      const event = {
        type: 'conversations' as const,
        changed: [] as ServiceConversation[],
        removed: [] as string[],
      };
      for (const conversation of changed) {
        const row = store.get<ListedRow>(
          `${LISTED} WHERE v.user = ? AND v.conversation = ?`,
          user,
          conversation,
        );
        if (!row) continue;
        // What is no longer listed is reported by its id alone, which is enough to drop it.
        if (isInList(row)) event.changed.push(describe(row));
        else event.removed.push(conversationIDOf(row));
      }
      return event;
    },

    read(user: string, conversationID: string) {
      journal.change(() => {
        const view = conversations.require(user, conversationID);
        const row = byID(view.conversation);
        // With nothing new to mark, no revision is spent and the peer is not told again.
        if (!row || (view.readSeq >= row.lastSeq && view.readCounted >= row.counted)) return;
        change(view, 'readSeq = ?, readCounted = ?', row.lastSeq, row.counted);
        if (view.isGroup) return;
        // For the peer the conversation is named after the reader, hence `user` in the id.
        journal.afterwards(() =>
          lines.tell(view.peer, () => ({
            type: 'readByPeer',
            conversationID: `C2C${user}`,
            sequence: row.lastSeq,
          })),
        );
      });
    },

    mark(user: string, conversationIDs: readonly string[], isMarked: boolean) {
      journal.change(() => {
        for (const conversationID of conversationIDs) {
          const view = conversations.require(user, conversationID);
          // The column holds 0 or 1, so the flag is converted before comparing; an equal value is
          // skipped.
          if (view.isMarked !== Number(isMarked)) change(view, 'isMarked = ?', Number(isMarked));
        }
      });
    },

    pin(user: string, conversationID: string, isPinned: boolean) {
      journal.change(() => {
        const view = conversations.require(user, conversationID);
        // Pinning also lists the conversation, as max(0, 1) gives 1. Unpinning keeps it listed, as
        // max(1, 0) is 1 too.
        change(
          view,
          'isPinned = ?, isListed = max(isListed, ?)',
          Number(isPinned),
          Number(isPinned),
        );
      });
    },

    setRemindType(user: string, conversationIDs: readonly string[], remindType: RemindType) {
      journal.change(() => {
        for (const conversationID of conversationIDs) {
          change(conversations.require(user, conversationID), 'remindType = ?', remindType);
        }
      });
    },

    /** Both leave the other's side as it is. */
    clear(user: string, conversationID: string, isRemoved: boolean) {
      journal.change(() => {
        const view = conversations.require(user, conversationID);
        const row = byID(view.conversation);
        if (!row) return;
        // Both variants hide the messages up to now and leave nothing unread. The order of
        // `values` must follow the question marks in this text.
        const cleared = 'clearedSeq = ?, readSeq = ?, readCounted = ?';
        const values = [row.lastSeq, row.lastSeq, row.counted];
        if (isRemoved) {
          // `deletedSeq` records the end at removal, so the entry stays away until a message with
          // a higher `seq` comes or it is opened again.
          const removed = `${cleared}, deletedSeq = ?, isListed = 0, isPinned = 0, isMarked = 0`;
          change(view, removed, ...values, row.lastSeq);
        } else {
          // `isListed` keeps the emptied conversation in the list although it has no last message
          // to show.
          change(view, `${cleared}, isListed = 1`, ...values);
        }
        journal.afterwards(() =>
          lines.tell(user, () => ({ type: 'deleted', conversationID: conversationIDOf(view) })),
        );
      });
    },

    /** The views of which something is newer than the phone knows, the peer's reading included. */
    changedSince(user: string, known: number): ViewRow[] {
      // The join to the peer's view is a left one, so a row without such a view, as with a group,
      // is kept; its null revision simply does not match.
      return store.all<ViewRow>(
        `SELECT v.* FROM im_views v
         JOIN im_conversations c ON c.id = v.conversation
         LEFT JOIN im_views p ON p.user = v.peer AND p.conversation = v.conversation
         WHERE v.user = ?1 AND (v.rev > ?2 OR c.rev > ?2 OR p.rev > ?2)`,
        user,
        known,
      );
    },
  };
  return conversations;
}
export type Conversations = ReturnType<typeof createConversations>;
