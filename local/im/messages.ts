import type { Store } from '@/local/store/database';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage, MergerPayload } from '@/platform/im/models';
import type {
  MessagePageAnswer,
  OutgoingMessage,
  ServiceCalls,
  ServiceEvent,
  ServiceMessage,
} from '@/platform/im/protocol';
import {
  conversationIDOf,
  type ConversationRow,
  type Conversations,
  type MessageRow,
  type ViewRow,
} from './conversations';
import { isMutedNow, mayRecall, type Standing } from './groupRules';
import { refuse } from './imError';
import type { Journal } from './journal';
import type { Lines } from './lines';
import type { People } from './people';

const PAGE = 20;
const LARGEST_PAGE = 500;
/** More than this is quicker read anew, page by page. */
const MOST_MISSED = 2000;

export interface Undelivered {
  user: string;
  message: ServiceMessage;
}

interface GroupsForMessages {
  memberIDs(groupID: string): readonly string[];
  exists(groupID: string): boolean;
  standing(groupID: string, user: string): Standing | undefined;
}

export type Draft = Pick<OutgoingMessage, 'type' | 'payload'> &
  Partial<Pick<OutgoingMessage, 'ID' | 'cloudCustomData' | 'atUserList'>>;

let ownIDs = 0;
const newID = () => `service-${Date.now().toString(36)}-${(ownIDs += 1).toString(36)}`;

/** Takes, keeps, hands out, recalls and finds messages. */
export function createMessages(
  store: Store,
  journal: Journal,
  lines: Lines,
  people: People,
  conversations: Conversations,
  groups: GroupsForMessages,
) {
  const undelivered = new Set<(missed: Undelivered) => void>();

  const toMessage = (row: MessageRow, view: ViewRow, peerReadSeq: number): ServiceMessage =>
    ({
      ID: row.id,
      conversationID: conversationIDOf(view),
      conversationType: view.isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
      from: row.sender,
      to: view.isGroup || row.sender === view.user ? view.peer : view.user,
      ...people.faceOf(row.sender),
      nameCard: view.isGroup ? conversations.nameCardOf(view.peer, row.sender) : '',
      time: row.time,
      sequence: row.seq,
      type: row.type,
      payload: readPayload(row),
      cloudCustomData: row.cloudCustomData,
      ...(row.atUserList && { atUserList: JSON.parse(row.atUserList) as string[] }),
      isRevoked: row.revoker !== null,
      ...(row.revoker !== null && { revoker: row.revoker }),
      isPeerRead: row.seq <= peerReadSeq,
      // The columns hold what `OutgoingMessage` was when it came in, so type and payload belong together.
    }) as ServiceMessage;

  const find = (user: string, conversationID: string, ID: string) => {
    const view = conversations.require(user, conversationID);
    const row = store.get<MessageRow>(
      'SELECT * FROM im_messages WHERE conversation = ? AND id = ?',
      view.conversation,
      ID,
    );
    const isVisible = row && row.seq > view.clearedSeq && row.seq <= (view.untilSeq ?? Infinity);
    return isVisible ? { view, row } : refuse('messageNotFound', 'This message is gone');
  };

  /** Keeps a message and tells everybody whom it concerns. */
  const keep = (
    sender: string,
    conversation: ConversationRow,
    audience: readonly string[],
    draft: Draft,
  ): MessageRow => {
    const isTip = draft.type === TYPES.MSG_GRP_TIP;
    const rev = journal.next();
    const row: MessageRow = {
      conversation: conversation.id,
      seq: conversation.lastSeq + 1,
      id: draft.ID ?? newID(),
      sender,
      time: journal.now(),
      type: draft.type,
      payload: JSON.stringify(draft.payload),
      cloudCustomData: draft.cloudCustomData ?? '',
      atUserList: draft.atUserList?.length ? JSON.stringify(draft.atUserList) : null,
      revoker: null,
      bornRev: rev,
      rev,
    };
    store.run(
      `INSERT INTO im_messages (conversation, seq, id, sender, time, type, payload, cloudCustomData,
         atUserList, revoker, bornRev, rev) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, NULL, ?, ?)`,
      row.conversation,
      row.seq,
      row.id,
      row.sender,
      row.time,
      row.type,
      row.payload,
      row.cloudCustomData,
      row.atUserList,
      rev,
      rev,
    );
    store.run(
      'UPDATE im_conversations SET lastSeq = ?, counted = counted + ?, rev = ? WHERE id = ?',
      row.seq,
      isTip ? 0 : 1,
      rev,
      row.conversation,
    );
    for (const user of draft.atUserList ?? []) {
      const mentioned = user === TYPES.MSG_AT_ALL ? '*' : user;
      store.run(
        'INSERT INTO im_mentions VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING',
        row.conversation,
        row.seq,
        mentioned,
        sender,
      );
    }
    // Whoever writes has read what stands above.
    store.run(
      `UPDATE im_views SET readSeq = ?, readCounted = ?, isMarked = 0, rev = ?
       WHERE user = ? AND conversation = ?`,
      row.seq,
      conversation.counted + (isTip ? 0 : 1),
      rev,
      sender,
      row.conversation,
    );
    journal.afterwards(() => deliver(row, audience));
    return row;
  };

  const deliver = (row: MessageRow, audience: readonly string[]) => {
    for (const user of audience) {
      const isHere = lines.isOnline(user);
      if (!isHere && (undelivered.size === 0 || user === row.sender)) continue;
      const view = conversations.find(user, row.conversation);
      if (!view) continue;
      const message = toMessage(row, view, 0);
      if (isHere) {
        lines.conversationChanged(user, row.conversation);
        lines.tell(user, () => ({ type: 'messages', messages: [message] }));
      } else if (view.remindType === TYPES.MSG_REMIND_ACPT_AND_NOTE) {
        for (const listener of undelivered) listener({ user, message });
      }
    }
  };

  /** Delivered to who is here, and kept nowhere. */
  const deliverOnly = (
    sender: string,
    to: { user: string; peer: string; isGroup: boolean },
    draft: Draft,
  ) =>
    lines.tell(to.user, () => ({
      type: 'messages',
      messages: [
        {
          ID: draft.ID ?? newID(),
          conversationID: (to.isGroup ? 'GROUP' : 'C2C') + to.peer,
          conversationType: to.isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
          from: sender,
          to: to.isGroup ? to.peer : to.user,
          ...people.faceOf(sender),
          nameCard: '',
          time: journal.now(),
          type: draft.type,
          payload: draft.payload,
          cloudCustomData: draft.cloudCustomData ?? '',
          isRevoked: false,
          isPeerRead: false,
        } as ServiceMessage,
      ],
    }));

  const toGroup = (sender: string, groupID: string, draft: Draft): MessageRow =>
    keep(sender, conversations.create(`GROUP${groupID}`), groups.memberIDs(groupID), draft);

  const messages = {
    onUndelivered(listener: (missed: Undelivered) => void): () => void {
      undelivered.add(listener);
      return () => void undelivered.delete(listener);
    },
    deliverOnly,
    toGroup,

    /** A person's own message, with every check that a changed client could skip. */
    send(user: string, outgoing: OutgoingMessage): ServiceMessage {
      return journal.change(() => {
        const isGroup = outgoing.conversationType === TYPES.CONV_GROUP;
        const known = store.get<MessageRow>(
          'SELECT * FROM im_messages WHERE sender = ? AND id = ?',
          user,
          outgoing.ID,
        );
        if (known) {
          // The answer to the first try was lost on the way.
          const view = conversations.find(user, known.conversation);
          return view
            ? toMessage(known, view, 0)
            : refuse('messageNotFound', 'This message is gone');
        }
        if (isGroup) {
          if (!groups.exists(outgoing.to)) refuse('groupNotFound', 'This group is gone');
          const standing =
            groups.standing(outgoing.to, user) ?? refuse('notMember', 'You are not in this group');
          if (isMutedNow(standing, journal.now())) refuse('muted', 'You are muted in this group');
          const row = toGroup(user, outgoing.to, outgoing);
          return toMessage(row, conversations.require(user, `GROUP${outgoing.to}`), 0);
        }
        const view = conversations.require(user, `C2C${outgoing.to}`);
        if (people.hasBlocked(outgoing.to, user)) {
          refuse('blockedByPeer', 'This person takes no messages from you');
        }
        const row = messages.toPerson(user, outgoing.to, outgoing);
        return toMessage(row, view, 0);
      });
    },

    toPerson(sender: string, receiver: string, draft: Draft): MessageRow {
      conversations.ofPair(sender, receiver);
      const conversation = conversations.create([sender, receiver].sort().join(':'));
      return keep(sender, conversation, [...new Set([sender, receiver])], draft);
    },

    revoke(user: string, conversationID: string, ID: string): ServiceMessage {
      return journal.change(() => {
        const { view, row } = find(user, conversationID, ID);
        if (row.revoker !== null) return toMessage(row, view, 0);
        const standing = view.isGroup ? groups.standing(view.peer, user) : undefined;
        const verdict = mayRecall(row, { user, role: standing?.role }, journal.now());
        if (verdict === 'tooLate') refuse('tooLate', 'This message can no longer be recalled');
        if (verdict === 'notAllowed') refuse('notAllowed', 'This message is not yours to recall');
        const rev = journal.next();
        store.run(
          'UPDATE im_messages SET revoker = ?, rev = ? WHERE conversation = ? AND seq = ?',
          user,
          rev,
          row.conversation,
          row.seq,
        );
        store.run('UPDATE im_conversations SET rev = ? WHERE id = ?', rev, row.conversation);
        store.run(
          'DELETE FROM im_mentions WHERE conversation = ? AND seq = ?',
          row.conversation,
          row.seq,
        );
        const audience = view.isGroup ? groups.memberIDs(view.peer) : [user, view.peer];
        journal.afterwards(() => {
          for (const member of audience) {
            lines.conversationChanged(member, row.conversation);
            lines.tell(member, () => {
              const theirs = conversations.find(member, row.conversation);
              const changed = theirs && [
                { conversationID: conversationIDOf(theirs), ID, revoker: user },
              ];
              return changed && { type: 'revoked', messages: changed };
            });
          }
        });
        return toMessage({ ...row, revoker: user }, view, 0);
      });
    },

    hide(user: string, conversationID: string, IDs: readonly string[]) {
      journal.change(() => {
        const view = conversations.require(user, conversationID);
        for (const ID of IDs) {
          store.run(
            `INSERT INTO im_hidden SELECT ?, conversation, seq FROM im_messages
             WHERE conversation = ? AND id = ? ON CONFLICT DO NOTHING`,
            user,
            view.conversation,
            ID,
          );
        }
        journal.afterwards(() => {
          lines.conversationChanged(user, view.conversation);
          lines.tell(user, () => ({ type: 'deleted', conversationID, IDs: [...IDs] }));
        });
      });
    },

    page(user: string, request: ServiceCalls['getMessages']['request']): MessagePageAnswer {
      const view = conversations.require(user, request.conversationID);
      const upTo = Math.min(view.untilSeq ?? Infinity, (request.before ?? Infinity) - 1);
      const count = Math.min(request.count ?? PAGE, LARGEST_PAGE);
      const from = firstWanted(view, request);
      const rows = store.all<MessageRow>(
        `SELECT * FROM im_messages m WHERE conversation = ?1 AND seq <= ?2 AND seq > ?3
           AND NOT EXISTS (SELECT 1 FROM im_hidden h WHERE h.user = ?4 AND h.conversation = ?1 AND h.seq = m.seq)
         ORDER BY seq DESC LIMIT ?5`,
        view.conversation,
        Number.isFinite(upTo) ? upTo : Number.MAX_SAFE_INTEGER,
        Math.max(view.clearedSeq, from - 1),
        user,
        from > 0 ? LARGEST_PAGE : count,
      );
      const oldest = rows.at(-1);
      const peerReadSeq = conversations.peerReadSeq(view);
      return {
        messageList: rows.reverse().map((row) => toMessage(row, view, peerReadSeq)),
        isCompleted: !oldest || oldest.seq <= view.clearedSeq + 1,
      };
    },

    openMerger(user: string, conversationID: string, ID: string): { messageList: IMMessage[] } {
      const { row } = find(user, conversationID, ID);
      if (row.type !== TYPES.MSG_MERGER) refuse('badRequest', 'This message holds no others');
      return { messageList: (JSON.parse(row.payload) as MergerPayload).messageList ?? [] };
    },

    search(user: string, request: ServiceCalls['searchMessages']['request']) {
      const count = Math.min(request.count ?? PAGE, 100);
      const skipped = Number(request.cursor ?? 0) || 0;
      const words = request.keywordList.map((word) => word.trim()).filter(Boolean);
      if (words.length === 0) return { totalCount: 0, found: [] };
      const pattern = (word: string) => `%${word.replace(/[\\%_]/g, '\\$&')}%`;
      const text = `coalesce(json_extract(m.payload, '$.text'), json_extract(m.payload, '$.fileName'), '')`;
      const matches = words
        .map(() => `${text} LIKE ? ESCAPE '\\'`)
        .join(request.matchAll ? ' AND ' : ' OR ');
      const only = request.conversationID && conversations.require(user, request.conversationID);
      const where = `FROM im_views v JOIN im_messages m ON m.conversation = v.conversation
        WHERE v.user = ? AND m.seq > v.clearedSeq AND m.seq <= coalesce(v.untilSeq, m.seq)
          AND m.revoker IS NULL AND m.type IN ('TIMTextElem', 'TIMFileElem')
          AND NOT EXISTS (SELECT 1 FROM im_hidden h WHERE h.user = v.user AND h.conversation = m.conversation AND h.seq = m.seq)
          ${only ? 'AND v.conversation = ?' : ''} AND (${matches})`;
      const values = [user, ...(only ? [only.conversation] : []), ...words.map(pattern)];
      const totalCount =
        store.get<{ n: number }>(`SELECT count(*) AS n ${where}`, ...values)?.n ?? 0;
      const rows = store.all<MessageRow>(
        `SELECT m.* ${where} ORDER BY m.time DESC, m.seq DESC LIMIT ? OFFSET ?`,
        ...values,
        count,
        skipped,
      );
      const byConversation = new Map<string, ServiceMessage[]>();
      for (const row of rows) {
        const view = conversations.find(user, row.conversation);
        if (!view) continue;
        const message = toMessage(row, view, 0);
        byConversation.set(message.conversationID, [
          ...(byConversation.get(message.conversationID) ?? []),
          message,
        ]);
      }
      return {
        totalCount,
        ...(skipped + rows.length < totalCount && { cursor: String(skipped + rows.length) }),
        found: [...byConversation].map(([conversationID, messageList]) => ({
          conversationID,
          messageCount: messageList.length,
          messageList,
        })),
      };
    },

    /** Everything that a phone missed, in order; undefined when that is too much to tell. */
    missedSince(user: string, known: number): ServiceEvent[] | undefined {
      const views = conversations.changedSince(user, known);
      const born: { row: MessageRow; view: ViewRow }[] = [];
      const revoked: { conversationID: string; ID: string; revoker: string }[] = [];
      const events: ServiceEvent[] = [];
      for (const view of views) {
        const rows = store.all<MessageRow>(
          `SELECT * FROM im_messages WHERE conversation = ? AND rev > ? AND seq > ? AND seq <= ? LIMIT ?`,
          view.conversation,
          known,
          view.clearedSeq,
          view.untilSeq ?? Number.MAX_SAFE_INTEGER,
          MOST_MISSED + 1,
        );
        for (const row of rows) {
          if (row.bornRev > known) born.push({ row, view });
          else if (row.revoker !== null) {
            revoked.push({
              conversationID: conversationIDOf(view),
              ID: row.id,
              revoker: row.revoker,
            });
          }
        }
        if (born.length + revoked.length > MOST_MISSED) return undefined;
        const sequence = conversations.peerReadSeq(view);
        if (sequence > 0) {
          events.push({ type: 'readByPeer', conversationID: conversationIDOf(view), sequence });
        }
      }
      born.sort((a, b) => a.row.bornRev - b.row.bornRev);
      if (born.length > 0) {
        const missed = born.map(({ row, view }) =>
          toMessage(row, view, conversations.peerReadSeq(view)),
        );
        events.unshift({ type: 'messages', messages: missed });
      }
      if (revoked.length > 0) events.push({ type: 'revoked', messages: revoked });
      if (views.length > 0) {
        const changed = new Set(views.map(({ conversation }) => conversation));
        events.push(conversations.describeChanged(user, changed));
      }
      return events;
    },
  };

  const firstWanted = (view: ViewRow, request: ServiceCalls['getMessages']['request']): number => {
    if (request.fromSequence !== undefined) return request.fromSequence;
    if (request.fromTime === undefined) return 0;
    // Times grow with the sequence: halving finds the place in a long history at once.
    let [low, high] = [view.clearedSeq + 1, conversations.lastSeq(view.conversation)];
    while (low < high) {
      const middle = Math.floor((low + high) / 2);
      const row = store.get<{ time: number }>(
        'SELECT time FROM im_messages WHERE conversation = ? AND seq >= ? LIMIT 1',
        view.conversation,
        middle,
      );
      if (row && row.time < request.fromTime) low = middle + 1;
      else high = middle;
    }
    return low;
  };

  return messages;
}
export type Messages = ReturnType<typeof createMessages>;

/** A merged history is downloaded when it is opened; a recalled message says nothing any more. */
function readPayload(row: MessageRow): unknown {
  const payload: unknown = JSON.parse(row.payload);
  if (row.revoker !== null) return emptied(payload);
  if (row.type !== TYPES.MSG_MERGER) return payload;
  const { messageList: _kept, ...rest } = payload as MergerPayload;
  return rest;
}

function emptied(value: unknown): unknown {
  if (typeof value === 'string') return '';
  if (Array.isArray(value)) return [];
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, emptied(field)]));
}
