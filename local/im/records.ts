import { TYPES, type MessageType } from '@/platform/im/constants';
import type { MessagePayloads } from '@/platform/im/models';
import type { ServiceMessage } from '@/platform/im/protocol';
import type { Membership } from './membership';
import type { Profiles } from './profiles';
import { conversationIDOf, type ViewRow } from './views';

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

/** A recalled message says nothing any more. */
function readPayload({ payload: text, revoker }: Pick<MessageRow, 'payload' | 'revoker'>) {
  // The column holds the payload that came in with this type.
  const payload = JSON.parse(text) as MessagePayloads[MessageType];
  return revoker === null ? payload : (emptied(payload) as typeof payload);
}

const PREVIEW = 300;

/** As much of it as a row in the list of conversations shows. */
export function readPreview(row: Pick<MessageRow, 'type' | 'payload' | 'revoker'>) {
  const payload = readPayload(row);
  if (row.payload.length <= PREVIEW) return payload;
  if ('text' in payload) return { ...payload, text: payload.text.slice(0, PREVIEW) };
  return row.type === TYPES.MSG_MERGER ? { ...payload, abstractList: [] } : payload;
}

function emptied(value: unknown): unknown {
  if (typeof value === 'string') return '';
  if (Array.isArray(value)) return [];
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, emptied(field)]));
}

/** Gives stored messages the form in which their reader gets them. */
export function createRecords(profiles: Profiles, membership: Membership) {
  return (row: MessageRow, view: ViewRow, peerReadSeq = 0): ServiceMessage =>
    ({
      ID: row.id,
      conversationID: conversationIDOf(view),
      conversationType: view.isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
      from: row.sender,
      to: view.isGroup || row.sender === view.user ? view.peer : view.user,
      ...profiles.faceOf(row.sender),
      nameCard: view.isGroup ? membership.nameCardOf(view.peer, row.sender) : '',
      time: row.time,
      sequence: row.seq,
      type: row.type,
      payload: readPayload(row),
      cloudCustomData: row.revoker === null ? row.cloudCustomData : '',
      ...(row.atUserList && { atUserList: JSON.parse(row.atUserList) as string[] }),
      isRevoked: row.revoker !== null,
      ...(row.revoker !== null && { revoker: row.revoker }),
      isPeerRead: row.seq <= peerReadSeq,
      // Type and payload came in together, so they belong together.
    }) as ServiceMessage;
}
export type ToRecord = ReturnType<typeof createRecords>;
