import { isRecord, type UnknownRecord } from '@/foundation/api/records';
import { TYPES } from '@/platform/im/constants';
import { parseJsonRecord, readCustomElemString } from '@/platform/im/customPayload';

/** The conversation that a tapped notification opens. */
export interface PushConversationTarget {
  conversationID: string;
  conversationType: 'C2C' | 'GROUP';
}

const WRAPPERS = ['ext', 'data', 'payload', 'customData'];
const DEEPEST = 3;

const toRecord = (value: unknown) => (isRecord(value) ? value : parseJsonRecord(value));

const readIds = (record: UnknownRecord) => ({
  conversation: readCustomElemString(record, 'conversationID', 'conversationId'),
  group: readCustomElemString(record, 'groupID', 'groupId'),
  user: readCustomElemString(record, 'userID', 'userId'),
});

const namesSomething = (record: UnknownRecord) => Object.values(readIds(record)).some(Boolean);

/** Senders wrap the ids in records or JSON texts of their own. */
function unwrap(record: UnknownRecord): UnknownRecord {
  let found = record;
  for (let depth = 0; depth < DEEPEST && !namesSomething(found); depth += 1) {
    const inner = WRAPPERS.map((key) => toRecord(found[key])).find(Boolean);
    if (!inner) break;
    found = inner;
  }
  return found;
}

const SPELLINGS: Record<string, 'C2C' | 'GROUP' | undefined> = {
  1: 'C2C',
  C2C: 'C2C',
  CONV_C2C: 'C2C',
  2: 'GROUP',
  GROUP: 'GROUP',
  CONV_GROUP: 'GROUP',
};

/** Reads the conversation from the data of a notification, a text or record; null when there is none. */
export function parseTencentPushConversationTarget(ext: unknown): PushConversationTarget | null {
  const outer = toRecord(ext);
  if (!outer) return null;
  const record = unwrap(outer);
  const { conversation, group, user } = readIds(record);
  const id = conversation || group || user;
  if (!id) return null;

  for (const type of [TYPES.CONV_C2C, TYPES.CONV_GROUP]) {
    if (!id.startsWith(type)) continue;
    const peer = id.slice(type.length).trim();
    return peer ? { conversationID: type + peer, conversationType: type } : null;
  }
  const named = record.conversationType ?? record.type ?? record.conversation_type;
  const byIds = group ? TYPES.CONV_GROUP : user ? TYPES.CONV_C2C : undefined;
  const type = SPELLINGS[String(named).trim().toUpperCase()] ?? byIds;
  return type ? { conversationID: type + id, conversationType: type } : null;
}
