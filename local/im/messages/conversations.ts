import { TYPES, type GroupType, type RemindType } from '@/platform/im/constants';
import type { Group } from '@/platform/im/models/groups';
import type { ServiceCalls, ServiceConversation, ServiceEvent } from '@/platform/im/protocol';
import type { ServiceContext } from '@/local/im/serviceContext';
import { refuse } from '@/local/im/imError';
import type { Membership } from '@/local/im/groups/membership';
import type { Profiles } from '@/local/im/people/profiles';
import { toConversationID } from '@/platform/im/conversationIds';
import type { MessageRow } from './messageRow';
import { readPreview } from './records';
import { conversationIDOf, type SideRow, type ConversationSides } from './conversationSides';

type LastMessageRow = Pick<MessageRow, 'seq' | 'sender' | 'time' | 'type' | 'payload' | 'revoker'>;

type ListedRow = SideRow & {
  lastSeq: number;
  lastTime: number;
  counted: number;
  remark: string | null;
  peerReadSeq: number | null;
  groupName: string | null;
  groupAvatar: string;
  groupType: GroupType;
} & (LastMessageRow | { seq: null });

/** A conversation as its row in the list shows it, with the newest message that this person still sees. */
const LISTED = `
  SELECT v.*, c.lastSeq, c.lastTime, c.counted, f.remark, p.readSeq AS peerReadSeq,
    g.name AS groupName, g.avatar AS groupAvatar, g.type AS groupType,
    m.seq, m.sender, m.time, m.type, m.payload, m.revoker
  FROM im_views v
  JOIN im_conversations c ON c.id = v.conversation
  LEFT JOIN im_messages m ON m.conversation = v.conversation AND m.seq = (
    SELECT n.seq FROM im_messages n
    WHERE n.conversation = v.conversation AND n.seq > v.clearedSeq AND n.seq <= coalesce(v.untilSeq, c.lastSeq)
      AND NOT EXISTS (SELECT 1 FROM im_hidden h
        WHERE h.user = v.user AND h.conversation = n.conversation AND h.seq = n.seq)
    ORDER BY n.seq DESC LIMIT 1)
  LEFT JOIN im_friends f ON f.user = v.user AND f.friend = v.peer
  LEFT JOIN im_views p ON p.user = v.peer AND p.conversation = v.conversation
  LEFT JOIN im_groups g ON g.id = v.peer AND v.isGroup = 1`;

const isInList = (row: ListedRow) =>
  row.untilSeq === null ? row.isListed === 1 || row.lastSeq > row.deletedSeq : row.ending !== null;

const IN_ORDER = 'ORDER BY v.isPinned DESC, c.lastTime DESC, v.conversation DESC';
/** A page of the conversation list: picks the rows first, so that only those are joined with their details. */
const PAGE_OF_LIST = `${LISTED} WHERE v.user = ?1 AND v.conversation IN (
  SELECT v.conversation FROM im_views v JOIN im_conversations c ON c.id = v.conversation
  WHERE v.user = ?1
    AND iif(v.untilSeq IS NULL, v.isListed = 1 OR c.lastSeq > v.deletedSeq, v.ending IS NOT NULL)
    AND (v.isPinned, c.lastTime, v.conversation) < (?2, ?3, ?4)
  ${IN_ORDER} LIMIT ?5) ${IN_ORDER}`;

const PAGE = 500;
/** Characters; a slow line must bring a page within seconds. */
const PAGE_SIZE = 200_000;

/** The most mentions that a conversation brings, however many there are. */
const MOST_MENTIONS = 20;

/** The list of conversations: what is read, pinned, muted and deleted, and how it looks. */
export function createConversations(
  { store, journal, connections }: ServiceContext,
  profiles: Profiles,
  membership: Membership,
  sides: ConversationSides,
) {
  const one = (user: string, conversation: number) =>
    store.get<ListedRow>(`${LISTED} WHERE v.user = ? AND v.conversation = ?`, user, conversation);

  const mentions = (side: SideRow) =>
    store
      .all<{ seq: number; user: string; sender: string }>(
        `SELECT * FROM im_mentions WHERE conversation = ? AND seq > ? AND user IN (?, '*') AND sender != ?
         ORDER BY user = '*', seq DESC LIMIT ${MOST_MENTIONS}`,
        side.conversation,
        side.readSeq,
        side.user,
        side.user,
      )
      .map(({ seq, user, sender }) => ({ from: sender, sequence: seq, isAtAll: user === '*' }));

  /** Counts others' messages after `seq`, without group tips, which never count as unread. */
  const countBehind = ({ conversation, user }: SideRow, seq: number): number =>
    store.get<{ count: number }>(
      `SELECT count(*) AS count FROM im_messages
       WHERE conversation = ? AND seq > ? AND sender != ? AND type != ?`,
      conversation,
      seq,
      user,
      TYPES.MSG_GRP_TIP,
    )?.count ?? 0;

  /** How far a phone reads or clears that knows messages up to `newest`: just before the next visible one. */
  const placeOf = ({ user, conversation }: SideRow, newest: number, lastSeq: number): number => {
    const next =
      newest < lastSeq &&
      store.get<{ seq: number }>(
        `SELECT seq FROM im_messages n WHERE conversation = ? AND seq > ?
           AND NOT EXISTS (SELECT 1 FROM im_hidden h
             WHERE h.user = ? AND h.conversation = n.conversation AND h.seq = n.seq)
         ORDER BY seq LIMIT 1`,
        conversation,
        newest,
        user,
      );
    return next ? next.seq - 1 : lastSeq;
  };

  const readUpTo = (side: SideRow, place: number, counted: number) => {
    const readSeq = Math.max(side.readSeq, place);
    return {
      readSeq,
      readCounted: Math.max(side.readCounted, counted - countBehind(side, readSeq)),
    };
  };

  const lastMessage = (row: ListedRow): ServiceConversation['lastMessage'] =>
    row.seq === null
      ? undefined
      : {
          lastTime: row.time,
          lastSequence: row.seq,
          fromAccount: row.sender,
          ...profiles.nameAndAvatarOf(row.sender),
          nameCard: row.isGroup ? membership.nameCardOf(row.peer, row.sender) : '',
          type: row.type,
          payload: readPreview(row),
          isRevoked: row.revoker !== null,
          ...(row.revoker !== null && { revoker: row.revoker }),
          isPeerRead: row.seq <= (row.peerReadSeq ?? 0),
        };

  const profileOf = ({
    peer: groupID,
    lastProfile,
    ...row
  }: ListedRow): Pick<ServiceConversation, 'groupProfile'> => {
    if (lastProfile) {
      // Former members see the group's name and picture as they were when they left.
      const last = JSON.parse(lastProfile) as Pick<Group, 'name' | 'avatar' | 'type'>;
      return { groupProfile: { groupID, memberCount: 0, ...last } };
    }
    if (row.groupName === null) return {};
    const { groupName: name, groupAvatar: avatar, groupType: type } = row;
    const memberCount = membership.memberIDs(groupID).length;
    return { groupProfile: { groupID, name, avatar, type, memberCount } };
  };

  const describe = (row: ListedRow): ServiceConversation => {
    const isGroup = row.isGroup === 1;
    const unreadCount = row.untilSeq === null ? Math.max(0, row.counted - row.readCounted) : 0;
    const last = lastMessage(row);
    return {
      conversationID: conversationIDOf(row),
      type: isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
      unreadCount,
      markList: row.isMarked ? [TYPES.CONV_MARK_TYPE_UNREAD] : [],
      isPinned: row.isPinned === 1,
      isMuted: row.remindType !== TYPES.MSG_REMIND_ACPT_AND_NOTE,
      messageRemindType: row.remindType,
      groupAtInfoList: isGroup && unreadCount > 0 ? mentions(row) : [],
      remark: row.remark ?? '',
      ...profileOf(row),
      ...(row.ending && { ending: row.ending }),
      ...(!isGroup && { userProfile: { userID: row.peer, ...profiles.nameAndAvatarOf(row.peer) } }),
      ...(last && { lastMessage: last }),
    };
  };

  return {
    /** A page of the list; `after` is the `next` of the page before. */
    list(user: string, after?: string): ServiceCalls['getConversations']['result'] {
      const [isPinned = 2, lastTime = 0, conversation = 0] = after?.split(':').map(Number) ?? [];
      // One more than a page tells whether there is another.
      const rows = store.all<ListedRow>(
        PAGE_OF_LIST,
        user,
        isPinned,
        lastTime,
        conversation,
        PAGE + 1,
      );
      let size = 0;
      const full = rows.findIndex((row) => {
        size += row.seq === null ? 0 : row.payload.length;
        return size > PAGE_SIZE;
      });
      const page = rows.slice(0, full < 0 ? PAGE : Math.min(PAGE, full + 1));
      const last = page.length < rows.length ? page.at(-1) : undefined;
      return {
        conversationList: page.map(describe),
        ...(last && { next: [last.isPinned, last.lastTime, last.conversation].join(':') }),
      };
    },

    describeChanged(user: string, changed: ReadonlySet<number>): ServiceEvent {
      const rows = [...changed].flatMap((conversation) => one(user, conversation) ?? []);
      return {
        type: 'conversations',
        changed: rows.filter(isInList).map(describe),
        removed: rows.filter((row) => !isInList(row)).map(conversationIDOf),
      };
    },

    /** Returns a conversation, and keeps it in the list even without messages. */
    open(user: string, conversationID: string): ServiceConversation {
      return journal.change(() => {
        const side = sides.require(user, conversationID);
        if (!side.isListed && side.untilSeq === null) sides.change(side, { isListed: 1 });
        const row = one(user, side.conversation);
        return row
          ? describe(row)
          : refuse('conversationNotFound', 'There is no such conversation');
      });
    },

    /** Marks a conversation as read. Messages after `newest`, the last one that the phone knew, stay unread. */
    read(user: string, conversationID: string, newest = Infinity) {
      journal.change(() => {
        const side = sides.require(user, conversationID);
        const row = sides.conversation(side.conversation);
        if (!row) return;
        const place = placeOf(side, newest, row.lastSeq);
        const { readSeq, readCounted } = readUpTo(side, place, row.counted);
        if (readSeq === side.readSeq && readCounted === side.readCounted) return;
        sides.change(side, { readSeq, readCounted });
        if (side.isGroup) return;
        journal.afterwards(() =>
          connections.tell(side.peer, () => ({
            type: 'readByPeer',
            conversationID: toConversationID(user, false),
            sequence: readSeq,
          })),
        );
      });
    },

    mark(user: string, conversationIDs: readonly string[], isMarked: boolean) {
      journal.change(() => {
        for (const conversationID of conversationIDs) {
          sides.change(sides.require(user, conversationID), { isMarked: Number(isMarked) });
        }
      });
    },

    pin(user: string, conversationID: string, isPinned: boolean) {
      journal.change(() => {
        const side = sides.require(user, conversationID);
        const isListed = isPinned ? 1 : side.isListed;
        sides.change(side, { isPinned: Number(isPinned), isListed });
      });
    },

    setRemindType(user: string, conversationIDs: readonly string[], remindType: RemindType) {
      journal.change(() => {
        for (const conversationID of conversationIDs) {
          sides.change(sides.require(user, conversationID), { remindType });
        }
      });
    },

    /**
     * Clears this person's history; `isRemoved` also takes the conversation from the list. Messages after `newest`, the
     * last one that the phone knew, stay.
     */
    clear(
      user: string,
      conversationID: string,
      isRemoved: boolean,
      newest = Infinity,
    ): { upTo: number } {
      return journal.change(() => {
        const side = sides.require(user, conversationID);
        const row = sides.conversation(side.conversation);
        if (!row) return { upTo: 0 };
        const upTo = placeOf(side, Math.max(side.clearedSeq, newest), row.lastSeq);
        const { readSeq, readCounted } = readUpTo(side, upTo, row.counted);
        // The other person isn't told that somebody has read what was deleted unseen.
        const cleared = { clearedSeq: upTo, readCounted, ...(side.isGroup === 1 && { readSeq }) };
        const removed = {
          deletedSeq: upTo,
          isListed: 0,
          isPinned: 0,
          isMarked: 0,
          ending: null,
        };
        sides.change(side, { ...cleared, ...(isRemoved ? removed : { isListed: 1 }) });
        journal.afterwards(() =>
          connections.tell(user, () => ({
            type: 'deleted',
            conversationID: conversationIDOf(side),
            upTo,
          })),
        );
        return { upTo };
      });
    },
  };
}
export type Conversations = ReturnType<typeof createConversations>;
