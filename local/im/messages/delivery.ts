import { randomBytes } from 'node:crypto';
import { TYPES } from '@/platform/im/constants';
import type { MergerPayload } from '@/platform/im/models/messages';
import type { OutgoingMessage, ServiceMessage } from '@/platform/im/protocol';
import type { ServiceContext } from '@/local/im/serviceContext';
import type { Membership } from '@/local/im/groups/membership';
import type { Profiles } from '@/local/im/people/profiles';
import { toConversationID } from '@/platform/im/conversationIds';
import type { MessageRow } from './messageRow';
import { withoutQuote } from './quotes';
import type { ToRecord } from './records';
import {
  conversationIDOf,
  type ConversationRow,
  type SideRow,
  type ConversationSides,
} from './conversationSides';

export interface Undelivered {
  user: string;
  message: ServiceMessage;
}

export type Draft = Pick<OutgoingMessage, 'type' | 'payload'> &
  Partial<Pick<OutgoingMessage, 'ID' | 'cloudCustomData' | 'atUserList'>>;

export interface Writing {
  /** Also marks all earlier messages as read for the sender, as in the past lives that seeds write. */
  hasRead: boolean;
  /** The user who caused a message of the system; for them it doesn't count as unread. */
  by?: string;
  /** The message counts as unread for nobody. */
  isKnown?: boolean;
}

/** Random, so that no client can guess the id and use it first. */
const newID = () => `service-${randomBytes(12).toString('base64url')}`;

/** Splits a merged history from the messages in it, which are stored apart. */
function apart({ type, payload }: Draft) {
  if (type !== TYPES.MSG_MERGER) return { payload };
  const { messageList = [], ...rest } = payload as MergerPayload;
  return { payload: rest, messageList };
}

/** If the clock goes back by less, a message takes the time of the last one, so that their order holds. */
const CORRECTION_S = 60;
const timeAfter = (last: number, now: number) =>
  last > now && last - now <= CORRECTION_S ? last : now;

/** Stores messages, and delivers them to phones and to those who send notifications. */
export function createDelivery(
  { store, journal, connections }: ServiceContext,
  profiles: Profiles,
  membership: Membership,
  sides: ConversationSides,
  toRecord: ToRecord,
) {
  const undelivered = new Set<(missed: Undelivered) => void>();

  /** Stores a message, updates who has read what, and delivers it. */
  const keep = (
    sender: string,
    conversation: ConversationRow,
    audience: readonly string[],
    draft: Draft,
    { hasRead, by = sender, isKnown = false }: Writing,
  ): MessageRow => {
    const rev = journal.next();
    const { payload, messageList } = apart(draft);
    const counts = draft.type === TYPES.MSG_GRP_TIP ? 0 : 1;
    const row: MessageRow = {
      conversation: conversation.id,
      seq: conversation.lastSeq + 1,
      id: draft.ID ?? newID(),
      sender,
      time: timeAfter(conversation.lastTime, journal.now()),
      type: draft.type,
      payload: JSON.stringify(payload),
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
    if (messageList) {
      const together = JSON.stringify(messageList);
      store.run('INSERT INTO im_merged VALUES (?, ?, ?)', row.conversation, row.seq, together);
    }
    store.run(
      `UPDATE im_conversations SET lastSeq = ?, lastTime = ?, counted = counted + ?, rev = ?
       WHERE id = ?`,
      row.seq,
      row.time,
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
        by,
      );
    }
    const own = sides.find(by, row.conversation);
    if (own && hasRead) {
      const readCounted = conversation.counted + counts;
      sides.change(own, { readSeq: row.seq, readCounted, isMarked: 0 });
      if (!own.isGroup && own.readSeq < conversation.lastSeq) {
        journal.afterwards(() => tellRead(own, conversation.lastSeq));
      }
    } else if (own) {
      sides.change(own, { readCounted: own.readCounted + counts });
    }
    journal.afterwards(() => deliver(row, audience));
    for (const user of isKnown ? audience : []) {
      const side = user === by ? undefined : sides.find(user, row.conversation);
      if (!side) continue;
      const hasReadAll = side.readCounted >= conversation.counted;
      const readCounted = side.readCounted + counts;
      sides.change(side, hasReadAll ? { readCounted, readSeq: row.seq } : { readCounted });
      if (hasReadAll && !side.isGroup) journal.afterwards(() => tellRead(side, row.seq));
    }
    return row;
  };

  /** Tells the other person of a private chat up to where its owner has read. */
  const tellRead = ({ user, peer }: SideRow, sequence: number) =>
    connections.tell(peer, () => ({
      type: 'readByPeer',
      conversationID: toConversationID(user, false),
      sequence,
    }));

  const deliver = (row: MessageRow, audience: readonly string[]) => {
    /** Every member of a group gets the same record. */
    let ofGroup: ServiceMessage | undefined;
    for (const user of audience) {
      const isHere = connections.isOnline(user);
      if (!isHere && (undelivered.size === 0 || user === row.sender)) continue;
      if (isHere && ofGroup) {
        tell(user, row, ofGroup, audience.length);
        continue;
      }
      const side = sides.find(user, row.conversation);
      if (!side) continue;
      const message = ofGroup ?? toRecord(row, side);
      if (side.isGroup) ofGroup = message;
      if (isHere) tell(user, row, message, audience.length);
      else if (isWorthANotification(row, side)) {
        // Separately, so that a failing listener doesn't keep the message from the others.
        for (const listener of undelivered) journal.afterwards(() => listener({ user, message }));
      }
    }
  };
  const tell = (
    user: string,
    { conversation, sender }: MessageRow,
    message: ServiceMessage,
    readers: number,
  ) => {
    if (user !== sender && connections.heldSince(user) !== undefined) return;
    connections.conversationChanged(user, conversation, readers);
    connections.tell(user, () => ({ type: 'messages', messages: [message] }));
  };
  const isWorthANotification = (row: MessageRow, side: SideRow) =>
    row.type !== TYPES.MSG_GRP_TIP &&
    side.remindType === TYPES.MSG_REMIND_ACPT_AND_NOTE &&
    profiles.wantsNotifications(side.user);

  /** A message for connected people only, which isn't stored. */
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
      ...profiles.nameAndAvatarOf(sender),
      nameCard: to.isGroup ? membership.nameCardOf(to.peer, sender) : '',
      time: journal.now(),
      type: draft.type,
      payload: draft.payload,
      cloudCustomData: withoutQuote(draft.cloudCustomData ?? ''),
      isRevoked: false,
      isPeerRead: false,
      // A draft's type and payload belong together.
    }) as ServiceMessage;

  const delivery = {
    passing,
    onUndelivered(listener: (missed: Undelivered) => void): () => void {
      undelivered.add(listener);
      return () => void undelivered.delete(listener);
    },

    /** Notifies somebody who is away, without a message in the chat. */
    notify(sender: string, user: string, description: string) {
      const payload = { data: '', description, extension: '' };
      const to = { user, peer: sender, isGroup: false };
      const message = passing(sender, to, { type: TYPES.MSG_CUSTOM, payload });
      for (const listener of undelivered) listener({ user, message });
    },
    /** Sends a message to a person if they are connected, without storing it. */
    deliverOnly(sender: string, to: Parameters<typeof passing>[1], draft: Draft) {
      connections.tell(to.user, () => ({
        type: 'messages',
        messages: [passing(sender, to, draft)],
      }));
    },
    /** Like `deliverOnly`, for every member of a group. */
    throughGroup(sender: string, groupID: string, draft: Draft) {
      for (const user of membership.memberIDs(groupID)) {
        delivery.deliverOnly(sender, { user, peer: groupID, isGroup: true }, draft);
      }
    },
    toGroup: (
      sender: string,
      groupID: string,
      draft: Draft,
      writing: Writing = { hasRead: false },
    ) => keep(sender, sides.ofGroup(groupID), membership.memberIDs(groupID), draft, writing),
    toPerson: (
      sender: string,
      receiver: string,
      draft: Draft,
      writing: Writing = { hasRead: false },
    ) =>
      keep(
        sender,
        sides.ofPair(sender, receiver),
        [...new Set([sender, receiver])],
        draft,
        writing,
      ),
  };
  return delivery;
}
export type Delivery = ReturnType<typeof createDelivery>;
