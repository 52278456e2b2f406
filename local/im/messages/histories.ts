import { isCheapToParse } from '@/local/api/json';
import { refuse } from '@/local/im/imError';
import type { Store } from '@/local/store/database';
import { TYPES } from '@/platform/im/constants';
import { withEmojiCharacters } from '@/platform/im/engine/basicEmoji';
import type { IMMessage, MergerPayload } from '@/platform/im/models/messages';
import type { ServiceMessage } from '@/platform/im/protocol';
import type { MessageRow } from './messageRow';
import { sizeOf, type ToRecord } from './records';
import { canSeeMessage, type ConversationSides } from './conversationSides';

/** Characters: no more than a phone could send. */
const LARGEST = 1024 * 1024;
const LONGEST_LINE = 200;

/** A forwarded message in one line. `given` is the line from the sender's app, used for kinds without text. */
function lineOf({ nameCard, nick, payload }: ServiceMessage, given: string): string {
  const name = `${(nameCard || nick).trim()}: `;
  const label = given.startsWith(name) ? given.slice(name.length) : '';
  const file = 'fileName' in payload ? payload.fileName : '';
  const words = 'text' in payload ? withEmojiCharacters(payload.text) : file.trim() || label;
  return (name + words.trim()).slice(0, LONGEST_LINE);
}

const tooMuch = () => refuse('badRequest', 'This is too much for one history');

/**
 * Merged histories, which forward several messages as one. Their contents come from the stored messages that the sender
 * can read: nobody is given words that they never said, or have recalled.
 */
export function createHistories(store: Store, sides: ConversationSides, toRecord: ToRecord) {
  const inside = ({ conversation, seq }: MessageRow): string =>
    store.get<{ messageList: string }>(
      'SELECT messageList FROM im_merged WHERE conversation = ? AND seq = ?',
      conversation,
      seq,
    )?.messageList ?? '[]';

  function find(user: string, ID: string) {
    const row = store.get<MessageRow>('SELECT * FROM im_messages WHERE id = ?', ID);
    const side = row && sides.find(user, row.conversation);
    const isThere = row && side && row.revoker === null && canSeeMessage(side, row);
    return isThere ? { row, record: toRecord(row, side) } : undefined;
  }
  /** The payload that is forwarded. A voice message loses its recording: readers see only how long it is. */
  function contentOf(row: MessageRow, { type, payload }: ServiceMessage): object {
    if (type === TYPES.MSG_AUDIO) return { second: payload.second, size: 0, url: '' };
    return type === TYPES.MSG_MERGER
      ? { ...payload, messageList: JSON.parse(inside(row)) as unknown }
      : payload;
  }

  return {
    open: (row: MessageRow) => JSON.parse(inside(row)) as IMMessage[],

    passOn(user: string, { messageList = [], abstractList, ...rest }: MergerPayload) {
      let size = 0;
      const entries = messageList.flatMap(({ ID }, at) => {
        const found = find(user, ID);
        // Nobody has said a group tip: readers would see the sender's line for it as somebody's words.
        if (!found || found.record.type === TYPES.MSG_GRP_TIP) return [];
        const { row, record } = found;
        size += sizeOf(row) + (record.type === TYPES.MSG_MERGER ? inside(row).length : 0);
        if (size > LARGEST) tooMuch();
        const message = { ...record, payload: contentOf(row, record) };
        return { message, line: lineOf(record, abstractList[at] ?? '') };
      });
      if (entries.length === 0) refuse('messageNotFound', 'These messages are gone');
      const messages = entries.map(({ message }) => message);
      if (!isCheapToParse(JSON.stringify(messages))) tooMuch();
      store.diskQuota.take(user, size);
      return {
        ...rest,
        abstractList: entries.slice(0, abstractList.length).map(({ line }) => line),
        // Records lack fields that `IMMessage` has in the app; readers of a history don't need them.
        messageList: messages as unknown as IMMessage[],
      };
    },
  };
}
