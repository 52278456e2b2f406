import type { ServiceEvent } from '@/platform/im/protocol';
import type { Conversations } from './conversations';
import type { ServiceContext } from '@/local/im/serviceContext';
import type { Groups } from '@/local/im/groups/groups';
import type { PersonalLists } from '@/local/im/people/personalLists';
import type { MessageRow } from './messageRow';
import { sizeOf, type ToRecord } from './records';
import { conversationIDOf, type SideRow } from './conversationSides';

/** More than this is quicker read anew, page by page. */
const MOST_MISSED = 2000;
/** Characters. */
const LARGEST_MISSED = 2_000_000;
/** Items in one event: in pieces, some arrive even if the connection breaks, and show that it is alive. */
const TOGETHER = 200;

function inPieces<T>(all: readonly T[]): T[][] {
  const pieces: T[][] = [];
  for (let at = 0; at < all.length; at += TOGETHER) pieces.push(all.slice(at, at + TOGETHER));
  return pieces;
}

type ChangedView = SideRow & { peerReadSeq: number | null };
type Revoked = Extract<ServiceEvent, { type: 'revoked' }>['messages'];

/** The events that a returning phone has missed since its last known revision. */
export function createMissedEvents(
  { store }: ServiceContext,
  lists: PersonalLists,
  conversations: Conversations,
  groups: Groups,
  toRecord: ToRecord,
) {
  const messagesSince = (side: SideRow, known: number) =>
    store.all<MessageRow>(
      // This index finds the few new messages, however long the history is.
      `SELECT * FROM im_messages INDEXED BY im_messages_by_rev
       WHERE conversation = ? AND rev > ? AND seq > ? AND seq <= ? LIMIT ?`,
      side.conversation,
      known,
      side.clearedSeq,
      side.untilSeq ?? Number.MAX_SAFE_INTEGER,
      MOST_MISSED + 1,
    );

  /** The missed events in order; undefined when there are too many. */
  return (user: string, known: number): ServiceEvent[] | undefined => {
    const sides = store.all<ChangedView>(
      `SELECT v.*, p.readSeq AS peerReadSeq FROM im_views v
       JOIN im_conversations c ON c.id = v.conversation
       LEFT JOIN im_views p ON p.user = v.peer AND p.conversation = v.conversation
       WHERE v.user = ?1 AND (v.rev > ?2 OR c.rev > ?2 OR p.rev > ?2)`,
      user,
      known,
    );
    if (sides.length > MOST_MISSED) return undefined;
    const born: { row: MessageRow; side: ChangedView }[] = [];
    const revoked: Revoked = [];
    const read: ServiceEvent[] = [];
    let size = 0;
    for (const side of sides) {
      const conversationID = conversationIDOf(side);
      for (const row of messagesSince(side, known)) {
        size += sizeOf(row);
        if (row.bornRev > known) born.push({ row, side });
        else if (row.revoker !== null) {
          revoked.push({ conversationID, ID: row.id, revoker: row.revoker });
        }
      }
      if (born.length + revoked.length > MOST_MISSED || size > LARGEST_MISSED) return undefined;
      if (side.peerReadSeq) {
        read.push({ type: 'readByPeer', conversationID, sequence: side.peerReadSeq });
      }
    }
    born.sort((a, b) => a.row.bornRev - b.row.bornRev);
    const messages = born.map(({ row, side }) => toRecord(row, side, side.peerReadSeq ?? 0));
    const changed = inPieces(sides.map(({ conversation }) => conversation));
    return [
      ...inPieces(messages).map((some) => ({ type: 'messages' as const, messages: some })),
      ...read,
      ...(revoked.length > 0 ? [{ type: 'revoked' as const, messages: revoked }] : []),
      ...changed.map((some) => conversations.describeChanged(user, new Set(some))),
      ...lists.changedSince(user, known),
      ...groups.changedSince(user, known),
    ];
  };
}
