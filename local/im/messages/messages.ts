/*
 * Runs a person's message actions against the store: checking and writing a new message, recalling
 * one, hiding some, paging through a conversation and opening a merged history. Writes run inside
 * journal.change, and notices to connected phones are queued with journal.afterwards. What a
 * person may see depends on their own side of the conversation, which is looked up first and sets
 * the visible range of sequences. Sending passes identity, content, permission and rate checks in
 * that order before delivery stores the row. The rate limiters belong to one call of
 * createMessages and are shared by all its users.
 */
import { createRateLimit } from '@/local/api/rateLimit';
import { everyPicture } from '@/local/api/ownAddress';
import { isHugePicture } from '@/local/files/shownPictures';
import { TYPES, type GroupType } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import type {
  MessagePageAnswer,
  OutgoingMessage,
  ServiceCalls,
  ServiceMessage,
} from '@/platform/im/protocol';
import type { Delivery } from './delivery';
import type { Friends } from '@/local/im/people/friends';
import type { ServiceContext } from '@/local/im/serviceContext';
import { mayRecall } from '@/local/im/groups/groupRules';
import { refuse } from '@/local/im/imError';
import type { Membership } from '@/local/im/groups/membership';
import { isOfficial } from './officialKinds';
import { admits, isGreeting } from '@/local/im/people/privacy';
import { SYSTEM_USER, type Profiles } from '@/local/im/people/profiles';
import { toConversationID } from '@/platform/im/conversationIds';
import { createHistories } from './histories';
import type { MessageRow } from './messageRow';
import { sizeOf, type ToRecord } from './records';
import { conversationIDOf, canSeeMessage, type ConversationSides } from './conversationSides';

/**
 * Messages in a page when the request names no count.
 */
const PAGE = 20;
const LARGEST_PAGE = 500;
/** Characters; long texts come in shorter pages. */
const PAGE_SIZE = 500_000;
/** The card of a payment has an id that everybody can work out: nobody but its payer may take it. */
const PAYMENT_ID = /^(.*)-0x[0-9a-f]{64}$/;

/**
 * The columns requireCanWrite reads and hands on, so that send can pick the live-room path by type
 * and the flood limit by owner without a second query.
 */
interface GroupFacts {
  type: GroupType;
  owner: string;
}
/**
 * The parts of a message that decide whether it may be written, so permission can be asked before
 * there is a payload.
 */
type Way = Pick<OutgoingMessage, 'to' | 'conversationType' | 'cloudCustomData'>;

/** Sends, recalls, deletes and reads messages. */
export function createMessages(
  { store, journal, connections }: ServiceContext,
  profiles: Profiles,
  friends: Friends,
  membership: Membership,
  sides: ConversationSides,
  delivery: Delivery,
  toRecord: ToRecord,
) {
  const histories = createHistories(store, sides, toRecord);
  // The query names the conversation as well as the id, so an id from another conversation finds
  // nothing. A message that exists but lies outside this person's view gets the same refusal as an
  // unknown one.
  const find = (user: string, conversationID: string, ID: string) => {
    const side = sides.require(user, conversationID);
    const row = store.get<MessageRow>(
      'SELECT * FROM im_messages WHERE id = ? AND conversation = ?',
      ID,
      side.conversation,
    );
    return row && canSeeMessage(side, row)
      ? { side, row }
      : refuse('messageNotFound', 'This message is gone');
  };

  /** Limits messages in Vorna's own groups, where no owner is there to stop a flood. */
  const mayWrite = createRateLimit(30, 60_000);
  /** Limits messages to somebody who has never answered: their phone would bring nothing else any more. */
  const mayInsist = createRateLimit(100, 60_000);
  /** Limits all messages of one sender: more than anybody writes and forwards, but no endless stream. */
  const mayGoOn = createRateLimit(1000, 60_000);
  /** Limits how many people a sender can write to for the first time in an hour. */
  const mayAddress = createRateLimit(100, 3_600_000);

  // Returns quietly when the peer accepts the message and refuses otherwise. The block comes
  // first, so neither friendship nor a greeting gets past it.
  const mayReach = (user: string, peer: string, { cloudCustomData }: Way) => {
    if (friends.hasBlocked(peer, user)) {
      refuse('blockedByPeer', 'This person takes no messages from you');
    }
    const areFriends = friends.areFriends(user, peer);
    const { whoCanMessage } = profiles.privacyOf(peer);
    // The order matters: greetOnce is asked last, and not at all unless the two are friends and
    // the message is a greeting.
    const isFirstGreeting =
      areFriends && isGreeting(cloudCustomData) && friends.greetOnce(user, peer);
    if (admits(whoCanMessage, areFriends) || isFirstGreeting) return;
    refuse('closedToSender', 'This person takes no messages from you');
  };

  /** Throws unless this person may write there; returns the group, if it is one. */
  const requireCanWrite = (user: string, outgoing: Way): GroupFacts | undefined => {
    const { to, conversationType } = outgoing;
    profiles.requireUnmuted(user);
    if (conversationType !== TYPES.CONV_GROUP) {
      sides.require(user, toConversationID(to, false));
      mayReach(user, to, outgoing);
      return undefined;
    }
    const group =
      store.get<GroupFacts>('SELECT type, owner FROM im_groups WHERE id = ?', to) ??
      refuse('groupNotFound', 'This group is gone');
    // No standing means no membership, which is refused before the mute is looked at.
    const { muteUntil } =
      membership.standing(to, user) ?? refuse('notMember', 'You are not in this group');
    // A mute ends by itself: once the journal's clock reaches muteUntil, writing is possible
    // again.
    if (muteUntil > journal.now()) refuse('muted', 'You are muted in this group');
    return group;
  };

  const tooOften = () => refuse('tooOften', 'You write too often. Wait a minute.');

  return {
    requireCanWrite,

    /** Refuses a phone's message if it is one of a flood. */
    requirePause(user: string, { to, conversationType }: Omit<Way, 'cloudCustomData'>) {
      // The recipient comes first here: what counts is whether they have chosen the sender, not
      // the reverse.
      const isToStranger = conversationType !== TYPES.CONV_GROUP && !friends.hasChosen(to, user);
      // The first limit is counted per pair of sender and recipient, the second per sender over
      // all conversations. A message stopped by the first is not put to the second.
      if ((isToStranger && !mayInsist(`${user} ${to}`)) || !mayGoOn(user)) tooOften();
    },

    /** A person's own message, with every check that a changed client could skip. */
    send(user: string, sent: OutgoingMessage): ServiceMessage {
      return journal.change(() => {
        const { ID, to } = sent;
        // The payer is whatever stands before the final "-0x" and its 64 hex digits, so "anna-0x…"
        // yields "anna", and hyphens within the name are kept. An id of another shape has no
        // match, payer falls back to the sender and the check passes.
        const [, payer = user] = PAYMENT_ID.exec(ID) ?? [];
        if (payer !== user) refuse('badRequest', 'This message id belongs to somebody else');
        // Looked up by id alone, in all conversations, because an id may not be used twice
        // anywhere. A repeat is answered here, before the permission checks and rate limits below,
        // and writes nothing.
        const known = store.get<MessageRow>('SELECT * FROM im_messages WHERE id = ?', ID);
        if (known) {
          // Sent again: the answer to the first try was lost on the way.
          const side = known.sender === user && sides.find(user, known.conversation);
          return side ? toRecord(known, side) : refuse('badRequest', 'This message id is taken');
        }
        // From here on, outgoing is what gets checked for permission and delivered; for a merged
        // history its payload is the one passOn returns, not the one the phone sent.
        const outgoing =
          'messageList' in sent.payload
            ? { ...sent, payload: histories.passOn(user, sent.payload) }
            : sent;
        if (outgoing.type === TYPES.MSG_CUSTOM && isOfficial(outgoing)) {
          refuse('notAllowed', 'Only Vorna itself sends this');
        }
        const isDrawable = (url: string) => !isHugePicture(store, url);
        // Texts have no pictures, and those in merged histories were checked when they were first sent.
        const mayShow = sent.type !== TYPES.MSG_TEXT && sent.type !== TYPES.MSG_MERGER;
        if (mayShow && !everyPicture([sent.payload, sent.cloudCustomData], isDrawable)) {
          refuse('badRequest', 'This picture is too large: send it as a file');
        }
        const isGroup = outgoing.conversationType === TYPES.CONV_GROUP;
        const group = requireCanWrite(user, outgoing);
        if (group?.type === TYPES.GRP_AVCHATROOM) {
          // The chats of live rooms keep no history: only connected members get the message.
          journal.afterwards(() => delivery.throughGroup(user, to, outgoing));
          return delivery.passing(user, { user, peer: to, isGroup: true }, outgoing);
        }
        // The limiter is asked last, so messages to other groups do not use up its allowance.
        if (group?.owner === SYSTEM_USER && !mayWrite(user)) tooOften();
        // A lastSeq of 0 means that nothing is stored between the two yet. Later messages, and
        // answers to somebody who wrote first, therefore do not count as addressing a new person.
        if (!isGroup && sides.ofPair(user, to).lastSeq === 0 && !mayAddress(user)) {
          refuse('tooOften', 'You have written to many new people. Try again later.');
        }
        const write = isGroup ? delivery.toGroup : delivery.toPerson;
        const row = write(user, to, outgoing);
        return toRecord(row, sides.require(user, outgoing.conversationType + to));
      });
    },

    revoke(user: string, conversationID: string, ID: string): ServiceMessage {
      return journal.change(() => {
        const { side, row } = find(user, conversationID, ID);
        // Recalling twice changes nothing: the first revoker stays, no new revision is taken and
        // nobody is told again.
        if (row.revoker !== null) return toRecord(row, side);
        const role = side.isGroup ? membership.standing(side.peer, user)?.role : undefined;
        const verdict = mayRecall(row, { user, role }, journal.now());
        if (verdict === 'tooLate') refuse('tooLate', 'This message can no longer be recalled');
        if (verdict === 'notAllowed') refuse('notAllowed', 'This message is not yours to recall');
        // Message and conversation get the same revision so that returning phones find the recall.
        // If a phone knows 40 and this is 41, the conversation's 41 gets it looked at, and the
        // row's 41 with a bornRev of at most 40 reports it as recalled instead of new.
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
        const audience = side.isGroup ? membership.memberIDs(side.peer) : [user, side.peer];
        journal.afterwards(() => {
          for (const reader of audience) {
            connections.conversationChanged(reader, row.conversation, audience.length);
            connections.tell(reader, () => {
              // Looked up per reader, since in a chat of two each side names the conversation
              // after the other person. A reader without a side gets no event.
              const theirs = sides.find(reader, row.conversation);
              if (!theirs) return undefined;
              const revoked = { conversationID: conversationIDOf(theirs), ID, revoker: user };
              return { type: 'revoked', messages: [revoked] };
            });
          }
        });
        // The row was read before the update, so the revoker is filled in by hand for the answer.
        return toRecord({ ...row, revoker: user }, side);
      });
    },

    /** Deletes messages for this person alone. */
    hide(user: string, conversationID: string, IDs: readonly string[]) {
      journal.change(() => {
        const side = sides.require(user, conversationID);
        for (const ID of IDs) {
          // Ids that are unknown or from another conversation select no row, and a message already
          // hidden is passed over, so repeating the call does no harm.
          store.run(
            `INSERT INTO im_hidden SELECT ?, conversation, seq FROM im_messages
             WHERE id = ? AND conversation = ? ON CONFLICT DO NOTHING`,
            user,
            ID,
            side.conversation,
          );
        }
        sides.change(side, {});
        journal.afterwards(() =>
          connections.tell(user, () => ({ type: 'deleted', conversationID, IDs: [...IDs] })),
        );
      });
    },

    /** A page of messages: the newest, or those before a sequence. */
    page(user: string, request: ServiceCalls['getMessages']['request']): MessagePageAnswer {
      const { conversationID, before = Infinity, count = PAGE } = request;
      const side = sides.require(user, conversationID);
      // Keeps the count between 1 and 500: 0 becomes 1, and 900 becomes 500.
      const most = Math.min(Math.max(count, 1), LARGEST_PAGE);
      // The upper bound is inclusive, hence before - 1: before 50 reads from 49 down. Hidden
      // messages are left out ahead of the limit, so they do not shorten a page.
      const rows = store.all<MessageRow>(
        `SELECT * FROM im_messages m WHERE conversation = ?1 AND seq <= ?2 AND seq > ?3
           AND NOT EXISTS (SELECT 1 FROM im_hidden h
             WHERE h.user = ?4 AND h.conversation = ?1 AND h.seq = m.seq)
         ORDER BY seq DESC LIMIT ?5`,
        side.conversation,
        Math.min(before - 1, side.untilSeq ?? Infinity, Number.MAX_SAFE_INTEGER),
        side.clearedSeq,
        user,
        // One more than wanted tells whether there is anything older.
        most + 1,
      );
      let size = 0;
      // Finds the row at which the running size passes PAGE_SIZE. That row is still included, so
      // one huge message makes a page of its own, not an empty one. With sizes 300,000, 250,000
      // and 10,000 the sum passes at index 1, and the page has two messages.
      const full = rows.findIndex((row) => (size += sizeOf(row)) > PAGE_SIZE);
      const length = full < 0 ? most : Math.min(most, full + 1);
      // With a count of 20, up to 21 rows are read: 21 mean that something older remains, 20 or
      // fewer that this is the end, unless the size cut the page short.
      const isCompleted = rows.length <= length;
      const peerReadSeq = side.isGroup ? 0 : sides.find(side.peer, side.conversation)?.readSeq;
      // Rows arrive newest first. Cutting before reversing drops the oldest ones, which the next
      // page brings, and the answer runs from old to new.
      const messageList = rows
        .slice(0, length)
        .reverse()
        .map((row) => toRecord(row, side, peerReadSeq));
      return { messageList, isCompleted };
    },

    openMerger(user: string, conversationID: string, ID: string): { messageList: IMMessage[] } {
      const { row } = find(user, conversationID, ID);
      if (row.type !== TYPES.MSG_MERGER) refuse('badRequest', 'This message holds no others');
      // Recalling sets the revoker but leaves the rest of the row in place, so without this check
      // a recalled history could still be opened.
      if (row.revoker !== null) refuse('messageNotFound', 'This message was recalled');
      return { messageList: histories.open(row) };
    },
  };
}
export type Messages = ReturnType<typeof createMessages>;
