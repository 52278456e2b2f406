import { TYPES } from '@/platform/im/constants';
import type { MessageReply } from '@/platform/im/models/messages';
import type { Store } from '@/local/store/database';
import type { MessageRow } from './messageRow';

const LONGEST = 100;

function replyIn(
  cloudCustomData: string,
): (Record<string, unknown> & { messageReply: Partial<MessageReply> }) | undefined {
  if (!cloudCustomData.includes('messageReply')) return undefined;
  try {
    const record = JSON.parse(cloudCustomData) as { messageReply?: unknown };
    return record.messageReply instanceof Object
      ? (record as ReturnType<typeof replyIn>)
      : undefined;
  } catch {
    return undefined;
  }
}

/** Removes the quote from a message in a chat without history, where the quoted words can't be checked. */
export function withoutQuote(cloudCustomData: string): string {
  const record = replyIn(cloudCustomData);
  if (!record) return cloudCustomData;
  const { messageReply: _quote, ...rest } = record;
  return JSON.stringify(rest);
}

/** The words of a message that others may quote; of a recalled one there are none. */
function wordsOf({ type, payload: text, revoker }: MessageRow): string {
  if (revoker !== null) return '';
  const payload = JSON.parse(text) as { text?: string; description?: string };
  if (type === TYPES.MSG_TEXT) return (payload.text ?? '').slice(0, LONGEST);
  return type === TYPES.MSG_CUSTOM ? (payload.description ?? '').slice(0, LONGEST) : '';
}

/**
 * A reply carries name and words of the quoted message. Readers get them from that message as it is now: nobody can be
 * quoted with words that they never said, or have recalled.
 */
export const createQuotes =
  (store: Store, nameOf: (quoted: MessageRow, groupID: string) => string) =>
  ({ cloudCustomData, conversation }: MessageRow, groupID: string): string => {
    const record = replyIn(cloudCustomData);
    if (!record) return cloudCustomData;
    const { messageReply, ...rest } = record;
    const quoted = store.get<MessageRow>(
      'SELECT * FROM im_messages WHERE id = ? AND conversation = ?',
      String(messageReply.messageID),
      conversation,
    );
    if (!quoted) return JSON.stringify(rest);
    return JSON.stringify({
      ...rest,
      messageReply: {
        ...messageReply,
        messageSender: nameOf(quoted, groupID),
        messageAbstract: wordsOf(quoted),
        messageTime: quoted.time,
        messageSequence: quoted.seq,
      },
    });
  };
