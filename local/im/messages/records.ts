import { TYPES, type MessageType } from '@/platform/im/constants';
import type { MessagePayloads } from '@/platform/im/models/messages';
import type { ServiceMessage } from '@/platform/im/protocol';
import type { Store } from '@/local/store/database';
import type { Membership } from '@/local/im/groups/membership';
import type { Profiles } from '@/local/im/people/profiles';
import type { MessageRow } from './messageRow';
import { createQuotes } from './quotes';
import { conversationIDOf, type SideRow } from './conversationSides';

/** The size of a message in characters, in all fields that a phone gets. */
export const sizeOf = (row: MessageRow) =>
  row.payload.length + row.cloudCustomData.length + (row.atUserList?.length ?? 0);

/** The payload of a message; a recalled one has its texts and lists emptied. */
function readPayload({ payload: text, revoker }: Pick<MessageRow, 'payload' | 'revoker'>) {
  // The column holds the payload that came in with this type.
  const payload = JSON.parse(text) as MessagePayloads[MessageType];
  return revoker === null ? payload : (emptied(payload) as typeof payload);
}

const PREVIEW = 300;
const NAMED = 10;
/** Larger cards are emptied in the conversation list, so that nobody can bloat it; the app's own are smaller. */
const LARGEST_PREVIEW = 8000;

/** The payload, shortened to what the conversation list shows. */
export function readPreview(row: Pick<MessageRow, 'type' | 'payload' | 'revoker'>) {
  const payload = readPayload(row);
  if (row.payload.length <= PREVIEW) return payload;
  if ('text' in payload) return { ...payload, text: payload.text.slice(0, PREVIEW) };
  if ('abstractList' in payload) return { ...payload, abstractList: [] };
  if ('memberList' in payload) {
    return { ...payload, userIDList: [], memberList: payload.memberList.slice(0, NAMED) };
  }
  return row.payload.length > LARGEST_PREVIEW ? (emptied(payload) as typeof payload) : payload;
}

function emptied(value: unknown): unknown {
  if (typeof value === 'string') return '';
  if (Array.isArray(value)) return [];
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, emptied(field)]));
}

/** Gives stored messages the form in which their reader gets them. */
export function createRecords(store: Store, profiles: Profiles, membership: Membership) {
  const withQuote = createQuotes(store, (quoted, groupID) => {
    const nameCard = groupID ? membership.nameCardOf(groupID, quoted.sender) : '';
    return nameCard || profiles.nameAndAvatarOf(quoted.sender).nick;
  });
  return (row: MessageRow, side: SideRow, peerReadSeq = 0): ServiceMessage =>
    ({
      ID: row.id,
      conversationID: conversationIDOf(side),
      conversationType: side.isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
      from: row.sender,
      to: side.isGroup || row.sender === side.user ? side.peer : side.user,
      ...profiles.nameAndAvatarOf(row.sender),
      nameCard: side.isGroup ? membership.nameCardOf(side.peer, row.sender) : '',
      time: row.time,
      sequence: row.seq,
      type: row.type,
      payload: readPayload(row),
      cloudCustomData: row.revoker === null ? withQuote(row, side.isGroup ? side.peer : '') : '',
      ...(row.atUserList && { atUserList: JSON.parse(row.atUserList) as string[] }),
      isRevoked: row.revoker !== null,
      ...(row.revoker !== null && { revoker: row.revoker }),
      isPeerRead: row.seq <= peerReadSeq,
      // Type and payload came in together, so they belong together.
    }) as ServiceMessage;
}
export type ToRecord = ReturnType<typeof createRecords>;
