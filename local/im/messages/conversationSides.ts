import { TYPES, type GroupType, type RemindType } from '@/platform/im/constants';
import type { GroupEnding } from '@/platform/im/models/conversations';
import type { ServiceContext } from '@/local/im/serviceContext';
import { refuse } from '@/local/im/imError';
import type { Profiles } from '@/local/im/people/profiles';
import { isGroupConversation, peerOf, toConversationID } from '@/platform/im/conversationIds';

export interface ConversationRow {
  id: number;
  key: string;
  lastSeq: number;
  lastTime: number;
  counted: number;
  rev: number;
}

/** One person's side of a conversation. */
export interface SideRow {
  user: string;
  conversation: number;
  /** The other person, or the group. */
  peer: string;
  isGroup: number;
  readSeq: number;
  readCounted: number;
  clearedSeq: number;
  isListed: number;
  deletedSeq: number;
  untilSeq: number | null;
  isPinned: number;
  isMarked: number;
  remindType: RemindType;
  ending: GroupEnding | null;
  /** A group's name, picture and type when this person left it, as JSON. */
  lastProfile: string | null;
  rev: number;
}

export const conversationIDOf = ({ isGroup, peer }: Pick<SideRow, 'isGroup' | 'peer'>) =>
  toConversationID(peer, isGroup === 1);

/** Whether a person can see this message: it is newer than their last clearing, and from before they left. */
export const canSeeMessage = (
  { clearedSeq, untilSeq }: Pick<SideRow, 'clearedSeq' | 'untilSeq'>,
  { seq }: { seq: number },
): boolean => seq > clearedSeq && seq <= (untilSeq ?? Infinity);

const pairKey = (user: string, peer: string) => [user, peer].sort().join(':');
const groupKey = (groupID: string) => toConversationID(groupID, true);

/** `hasWrittenTo` looks through so many of the newest messages, however long the chat is. */
const MOST_SEARCHED = 1000;

/** Conversations, and each person's own side of them. */
export function createConversationSides(
  { store, journal, connections }: ServiceContext,
  profiles: Profiles,
) {
  const byKey = (key: string) =>
    store.get<ConversationRow>('SELECT * FROM im_conversations WHERE key = ?', key);
  const create = (key: string): ConversationRow => {
    const known = byKey(key);
    if (known) return known;
    store.run('INSERT INTO im_conversations (key, rev) VALUES (?, ?)', key, journal.next());
    return create(key);
  };
  const find = (user: string, conversation: number) =>
    store.get<SideRow>(
      'SELECT * FROM im_views WHERE user = ? AND conversation = ?',
      user,
      conversation,
    );
  const add = (user: string, conversation: number, peer: string, isGroup: boolean) =>
    void store.run(
      `INSERT INTO im_views (user, conversation, peer, isGroup, rev) VALUES (?, ?, ?, ?, ?)
       ON CONFLICT DO NOTHING`,
      user,
      conversation,
      peer,
      isGroup ? 1 : 0,
      journal.next(),
    );

  const sides = {
    find,
    conversation: (id: number) =>
      store.get<ConversationRow>('SELECT * FROM im_conversations WHERE id = ?', id),
    ofGroup: (groupID: string) => create(groupKey(groupID)),
    hasBeenGroup: (groupID: string) => byKey(groupKey(groupID)) !== undefined,

    /** The conversation of two people, who both get their side of it. */
    ofPair(user: string, peer: string): ConversationRow {
      const conversation = create(pairKey(user, peer));
      if (!find(user, conversation.id)) {
        add(user, conversation.id, peer, false);
        add(peer, conversation.id, user, false);
      }
      return conversation;
    },

    hasWrittenTo: (user: string, peer: string): boolean =>
      !!store.get(
        `SELECT 1 FROM (
           SELECT m.sender FROM im_conversations c JOIN im_messages m ON m.conversation = c.id
           WHERE c.key = ? ORDER BY m.seq DESC LIMIT ?
         ) WHERE sender = ?`,
        ...[pairKey(user, peer), MOST_SEARCHED, user],
      ),

    /** This person's side of a conversation that they name; between two people it need not exist yet. */
    require(user: string, conversationID: string): SideRow {
      const missing = () => refuse('conversationNotFound', 'There is no such conversation');
      if (isGroupConversation(conversationID)) {
        const known = byKey(conversationID);
        return (known && find(user, known.id)) ?? missing();
      }
      const peer = peerOf(conversationID);
      if (peer === conversationID || !profiles.exists(peer)) return missing();
      return journal.change(() => find(user, sides.ofPair(user, peer).id)) ?? missing();
    },

    /** `set` names columns and their new values; without any the row only counts as changed. */
    change(side: SideRow, set: Partial<Omit<SideRow, 'user' | 'conversation' | 'rev'>>) {
      const columns = [...Object.keys(set), 'rev'].map((column) => `${column} = ?`);
      store.run(
        `UPDATE im_views SET ${columns.join(', ')} WHERE user = ? AND conversation = ?`,
        ...Object.values(set),
        journal.next(),
        side.user,
        side.conversation,
      );
      journal.afterwards(() => connections.conversationChanged(side.user, side.conversation));
    },

    joinGroup(user: string, groupID: string) {
      const { id, lastSeq, counted } = create(groupKey(groupID));
      add(user, id, groupID, true);
      const side = find(user, id);
      // New and returning members see only messages from now on.
      const fresh = { clearedSeq: lastSeq, readSeq: lastSeq, readCounted: counted };
      const present = { untilSeq: null, ending: null, lastProfile: null, isListed: 1 };
      if (side) sides.change(side, { ...fresh, ...present });
    },

    /** Runs before the group is deleted, to keep its name. Without an `ending`, the person left by choice. */
    leaveGroup(user: string, groupID: string, ending?: GroupEnding) {
      const conversation = byKey(groupKey(groupID));
      const side = conversation && find(user, conversation.id);
      if (!side) return;
      const group = store.get<{ type: GroupType }>(
        'SELECT name, avatar, type FROM im_groups WHERE id = ?',
        groupID,
      );
      // The chats of live rooms keep no history, so they don't stay in the list.
      const stays =
        group?.type !== TYPES.GRP_AVCHATROOM &&
        (side.isListed === 1 || conversation.lastSeq > side.deletedSeq);
      sides.change(side, {
        untilSeq: conversation.lastSeq,
        ending: (stays && ending) || null,
        lastProfile: group ? JSON.stringify(group) : null,
        isMarked: 0,
      });
    },

    /** The remark for a friend shows in the conversation list. */
    remarkChanged(user: string, peer: string) {
      const conversation = byKey(pairKey(user, peer));
      const side = conversation && find(user, conversation.id);
      if (side) sides.change(side, {});
    },

    /** A new name or picture shows in the lists of everybody who has talked with this person. */
    faceChanged(user: string) {
      const others = store.all<SideRow>(
        `SELECT theirs.* FROM im_views mine JOIN im_views theirs ON theirs.user = mine.peer
           AND theirs.conversation = mine.conversation
         WHERE mine.user = ? AND mine.isGroup = 0`,
        user,
      );
      for (const side of others) sides.change(side, {});
      // A group's row in the list shows the sender of its last message.
      const groups = store.all<{ conversation: number }>(
        `SELECT v.conversation FROM im_views v JOIN im_conversations c ON c.id = v.conversation
         JOIN im_messages m ON m.conversation = c.id AND m.seq = c.lastSeq
         WHERE v.user = ? AND v.isGroup = 1 AND m.sender = v.user`,
        user,
      );
      for (const { conversation } of groups) {
        const rev = journal.next();
        store.run('UPDATE im_conversations SET rev = ? WHERE id = ?', rev, conversation);
        const readers = store.all<{ user: string }>(
          'SELECT user FROM im_views WHERE conversation = ?',
          conversation,
        );
        journal.afterwards(() =>
          readers.forEach((reader) =>
            connections.conversationChanged(reader.user, conversation, readers.length),
          ),
        );
      }
    },
  };
  return sides;
}
export type ConversationSides = ReturnType<typeof createConversationSides>;
