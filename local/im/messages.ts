import type { Store } from '@/local/store/database';
import { TYPES, type GroupType } from '@/platform/im/constants';
import type { IMMessage, MergerPayload } from '@/platform/im/models';
import type {
  MessagePageAnswer,
  OutgoingMessage,
  ServiceCalls,
  ServiceMessage,
} from '@/platform/im/protocol';
import type { Friends } from './friends';
import { mayRecall } from './groupRules';
import { refuse } from './imError';
import type { Journal } from './journal';
import type { Lines } from './lines';
import type { Membership } from './membership';
import { admits, isGreeting } from './privacy';
import type { Profiles } from './profiles';
import type { MessageRow, ToRecord } from './records';
import { conversationIDOf, type ConversationRow, type ViewRow, type Views } from './views';

const PAGE = 20;
const LARGEST_PAGE = 500;

export interface Undelivered {
  user: string;
  message: ServiceMessage;
}

export type Draft = Pick<OutgoingMessage, 'type' | 'payload'> &
  Partial<Pick<OutgoingMessage, 'ID' | 'cloudCustomData' | 'atUserList'>>;

/** `hasRead`: whoever writes with their own hand has read what stands above. */
interface Writing {
  hasRead: boolean;
}

let ownIDs = 0;
const newID = () => `service-${Date.now().toString(36)}-${(ownIDs += 1).toString(36)}`;

/** Takes, keeps, hands out and recalls messages. */
export function createMessages(
  store: Store,
  journal: Journal,
  lines: Lines,
  profiles: Profiles,
  friends: Friends,
  membership: Membership,
  views: Views,
  toRecord: ToRecord,
) {
  const undelivered = new Set<(missed: Undelivered) => void>();

  const find = (user: string, conversationID: string, ID: string) => {
    const view = views.require(user, conversationID);
    const row = store.get<MessageRow>(
      'SELECT * FROM im_messages WHERE id = ? AND conversation = ?',
      ID,
      view.conversation,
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
    { hasRead }: Writing,
  ): MessageRow => {
    const rev = journal.next();
    const former = store.get<{ time: number }>(
      'SELECT time FROM im_messages WHERE conversation = ? AND seq = ?',
      conversation.id,
      conversation.lastSeq,
    );
    const counts = draft.type === TYPES.MSG_GRP_TIP ? 0 : 1;
    const row: MessageRow = {
      conversation: conversation.id,
      seq: conversation.lastSeq + 1,
      id: draft.ID ?? newID(),
      sender,
      // Readers sort by time first: a clock that was set back must not turn the talk around.
      time: Math.max(journal.now(), former?.time ?? 0),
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
      counts,
      rev,
      row.conversation,
    );
    for (const user of draft.atUserList ?? []) {
      store.run(
        'INSERT INTO im_mentions VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING',
        row.conversation,
        row.seq,
        user === TYPES.MSG_AT_ALL ? '*' : user,
        sender,
      );
    }
    const own = views.find(sender, row.conversation);
    if (own && hasRead) {
      const readCounted = conversation.counted + counts;
      views.change(own, { readSeq: row.seq, readCounted, isMarked: 0 });
      if (!own.isGroup && own.readSeq < conversation.lastSeq) {
        journal.afterwards(() => {
          const sequence = conversation.lastSeq;
          const conversationID = `C2C${sender}`;
          lines.tell(own.peer, () => ({ type: 'readByPeer', conversationID, sequence }));
        });
      }
    } else if (own) {
      views.change(own, { readCounted: own.readCounted + counts });
    }
    journal.afterwards(() => deliver(row, audience));
    return row;
  };

  const deliver = (row: MessageRow, audience: readonly string[]) => {
    /** Every member of a group gets the same record. */
    let ofGroup: ServiceMessage | undefined;
    for (const user of audience) {
      const isHere = lines.isOnline(user);
      if (!isHere && (undelivered.size === 0 || user === row.sender)) continue;
      const view = views.find(user, row.conversation);
      if (!view) continue;
      const message = ofGroup ?? toRecord(row, view);
      if (view.isGroup) ofGroup = message;
      if (isHere) {
        lines.conversationChanged(user, row.conversation);
        lines.tell(user, () => ({ type: 'messages', messages: [message] }));
      } else if (isWorthANotification(row, view)) {
        for (const listener of undelivered) listener({ user, message });
      }
    }
  };
  const isWorthANotification = (row: MessageRow, view: ViewRow) =>
    row.type !== TYPES.MSG_GRP_TIP &&
    view.remindType === TYPES.MSG_REMIND_ACPT_AND_NOTE &&
    profiles.wantsNotifications(view.user);

  /** A message that is delivered to who is here, and kept nowhere. */
  const passing = (
    sender: string,
    to: { user: string; peer: string; isGroup: boolean },
    draft: Draft,
  ) =>
    ({
      ID: draft.ID ?? newID(),
      conversationID: conversationIDOf({ peer: to.peer, isGroup: Number(to.isGroup) }),
      conversationType: to.isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
      from: sender,
      to: to.isGroup ? to.peer : to.user,
      ...profiles.faceOf(sender),
      nameCard: to.isGroup ? membership.nameCardOf(to.peer, sender) : '',
      time: journal.now(),
      type: draft.type,
      payload: draft.payload,
      cloudCustomData: draft.cloudCustomData ?? '',
      isRevoked: false,
      isPeerRead: false,
      // A draft's type and payload belong together.
    }) as ServiceMessage;

  const mayReach = (user: string, peer: string, { cloudCustomData }: OutgoingMessage) => {
    if (friends.hasBlocked(peer, user)) {
      refuse('blockedByPeer', 'This person takes no messages from you');
    }
    const areFriends = friends.areFriends(user, peer);
    const { whoCanMessage } = profiles.privacyOf(peer);
    if (admits(whoCanMessage, areFriends) || (areFriends && isGreeting(cloudCustomData))) return;
    refuse('closedToSender', 'This person takes no messages from you');
  };

  const messages = {
    onUndelivered(listener: (missed: Undelivered) => void): () => void {
      undelivered.add(listener);
      return () => void undelivered.delete(listener);
    },

    deliverOnly(sender: string, to: Parameters<typeof passing>[1], draft: Draft) {
      lines.tell(to.user, () => ({ type: 'messages', messages: [passing(sender, to, draft)] }));
    },
    toGroup: (sender: string, groupID: string, draft: Draft, writing = { hasRead: false }) =>
      keep(sender, views.ofGroup(groupID), membership.memberIDs(groupID), draft, writing),
    toPerson: (sender: string, receiver: string, draft: Draft, writing = { hasRead: false }) =>
      keep(
        sender,
        views.ofPair(sender, receiver),
        [...new Set([sender, receiver])],
        draft,
        writing,
      ),

    /** A person's own message, with every check that a changed client could skip. */
    send(user: string, outgoing: OutgoingMessage): ServiceMessage {
      return journal.change(() => {
        const { ID, to } = outgoing;
        const known = store.get<MessageRow>('SELECT * FROM im_messages WHERE id = ?', ID);
        if (known) {
          // The answer to the first try was lost on the way.
          const view = known.sender === user && views.find(user, known.conversation);
          return view ? toRecord(known, view) : refuse('badRequest', 'This message id is taken');
        }
        const isGroup = outgoing.conversationType === TYPES.CONV_GROUP;
        if (isGroup) {
          const group =
            store.get<{ type: GroupType }>('SELECT type FROM im_groups WHERE id = ?', to) ??
            refuse('groupNotFound', 'This group is gone');
          const { muteUntil } =
            membership.standing(to, user) ?? refuse('notMember', 'You are not in this group');
          if (muteUntil > journal.now()) refuse('muted', 'You are muted in this group');
          if (group.type === TYPES.GRP_AVCHATROOM) return throughRoom(user, outgoing);
        } else {
          views.require(user, `C2C${to}`);
          mayReach(user, to, outgoing);
        }
        const write = isGroup ? messages.toGroup : messages.toPerson;
        const row = write(user, to, outgoing, { hasRead: true });
        return toRecord(row, views.require(user, outgoing.conversationType + to));
      });
    },

    revoke(user: string, conversationID: string, ID: string): ServiceMessage {
      return journal.change(() => {
        const { view, row } = find(user, conversationID, ID);
        if (row.revoker !== null) return toRecord(row, view);
        const role = view.isGroup ? membership.standing(view.peer, user)?.role : undefined;
        const verdict = mayRecall(row, { user, role }, journal.now());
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
        const audience = view.isGroup ? membership.memberIDs(view.peer) : [user, view.peer];
        journal.afterwards(() => {
          for (const reader of audience) {
            lines.conversationChanged(reader, row.conversation);
            lines.tell(reader, () => {
              const theirs = views.find(reader, row.conversation);
              if (!theirs) return undefined;
              const revoked = { conversationID: conversationIDOf(theirs), ID, revoker: user };
              return { type: 'revoked', messages: [revoked] };
            });
          }
        });
        return toRecord({ ...row, revoker: user }, view);
      });
    },

    /** Deletes messages for this person alone. */
    hide(user: string, conversationID: string, IDs: readonly string[]) {
      journal.change(() => {
        const view = views.require(user, conversationID);
        for (const ID of IDs) {
          store.run(
            `INSERT INTO im_hidden SELECT ?, conversation, seq FROM im_messages
             WHERE id = ? AND conversation = ? ON CONFLICT DO NOTHING`,
            user,
            ID,
            view.conversation,
          );
        }
        views.change(view, {});
        journal.afterwards(() =>
          lines.tell(user, () => ({ type: 'deleted', conversationID, IDs: [...IDs] })),
        );
      });
    },

    /** The newest messages, or those before a place. */
    page(user: string, request: ServiceCalls['getMessages']['request']): MessagePageAnswer {
      const { conversationID, before = Infinity, count = PAGE } = request;
      const view = views.require(user, conversationID);
      const visible = (upTo: number, most: number) =>
        store.all<MessageRow>(
          `SELECT * FROM im_messages m WHERE conversation = ?1 AND seq <= ?2 AND seq > ?3
             AND NOT EXISTS (SELECT 1 FROM im_hidden h
               WHERE h.user = ?4 AND h.conversation = ?1 AND h.seq = m.seq)
           ORDER BY seq DESC LIMIT ?5`,
          view.conversation,
          Math.min(upTo, view.untilSeq ?? Infinity, Number.MAX_SAFE_INTEGER),
          view.clearedSeq,
          user,
          most,
        );
      const most = Math.min(Math.max(count, 1), LARGEST_PAGE);
      // One more than wanted tells whether there is anything older.
      const rows = visible(before - 1, most + 1);
      const isCompleted = rows.length <= most;
      const peerReadSeq = view.isGroup ? 0 : views.find(view.peer, view.conversation)?.readSeq;
      const messageList = rows
        .slice(0, most)
        .reverse()
        .map((row) => toRecord(row, view, peerReadSeq));
      return { messageList, isCompleted };
    },

    openMerger(user: string, conversationID: string, ID: string): { messageList: IMMessage[] } {
      const { row } = find(user, conversationID, ID);
      if (row.type !== TYPES.MSG_MERGER) refuse('badRequest', 'This message holds no others');
      if (row.revoker !== null) refuse('messageNotFound', 'This message was recalled');
      return { messageList: (JSON.parse(row.payload) as MergerPayload).messageList ?? [] };
    },
  };

  /** A room for everybody who is there just now has no history. */
  const throughRoom = (user: string, outgoing: OutgoingMessage): ServiceMessage => {
    const to = { user, peer: outgoing.to, isGroup: true };
    journal.afterwards(() => {
      for (const member of membership.memberIDs(outgoing.to)) {
        messages.deliverOnly(user, { ...to, user: member }, outgoing);
      }
    });
    return passing(user, to, outgoing);
  };

  return messages;
}
export type Messages = ReturnType<typeof createMessages>;
