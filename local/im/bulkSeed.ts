import { TYPES } from '@/platform/im/constants';
import type { OutgoingMessage } from '@/platform/im/protocol';
import type { ServiceContext } from './serviceContext';
import type { ConversationSides } from './messages/conversationSides';

export type LongTalkMessage = Pick<OutgoingMessage, 'type' | 'payload'> & {
  cloudCustomData?: string;
};

export interface LongTalk {
  between: readonly [string, string];
  count: number;
  /** The message at this place, counted from the oldest: a text, or any other kind. */
  lineAt(index: number): string | LongTalkMessage;
  /** Seconds from one message to the next; the last one is said now. */
  pace?: number;
}

const asText = (text: string): LongTalkMessage => ({ type: TYPES.MSG_TEXT, payload: { text } });

/** Writes long histories at once, for measurements and seeded data. Connected phones get no event. */
export function createBulkSeed({ store, journal }: ServiceContext, sides: ConversationSides) {
  return ({ between: [one, other], count, lineAt, pace = 60 }: LongTalk) =>
    journal.change(() => {
      const { id, lastSeq, counted } = sides.ofPair(one, other);
      const rev = journal.next();
      const now = journal.now();
      for (let index = 0; index < count; index += 1) {
        const line = lineAt(index);
        const message = typeof line === 'string' ? asText(line) : line;
        const { type, payload, cloudCustomData = '' } = message;
        store.run(
          `INSERT INTO im_messages (conversation, seq, id, sender, time, type, payload, cloudCustomData,
             bornRev, rev) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
          id,
          lastSeq + 1 + index,
          `talk-${id}-${lastSeq + 1 + index}`,
          index % 3 === 2 ? one : other,
          now - (count - 1 - index) * pace,
          type,
          JSON.stringify(payload),
          cloudCustomData,
          rev,
          rev,
        );
      }
      store.run(
        'UPDATE im_conversations SET lastSeq = ?, lastTime = ?, counted = ?, rev = ? WHERE id = ?',
        lastSeq + count,
        now,
        counted + count,
        rev,
        id,
      );
    });
}
