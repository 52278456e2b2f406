import type { ServiceCalls, ServiceMessage } from '@/platform/im/protocol';
import type { ServiceContext } from '@/local/im/serviceContext';
import type { MessageRow } from './messageRow';
import type { ToRecord } from './records';
import type { ConversationSides } from './conversationSides';

const PAGE = 100;
/** A search stops after this time and returns a cursor to go on with, so that others get their turn. */
const LONGEST_MS = 8;
/** A running query can't be interrupted, so each step reads at most so many messages and bytes. */
const MOST_ROWS = 1000;
const MOST_BYTES = 64 * 1024;

/** The searched words of a message: its text or its file name. */
const WORDS = `lower(coalesce(m.payload ->> '$.text', m.payload ->> '$.fileName', ''))`;

const lower = (word: string) => word.replace(/[A-Z]/g, (letter) => letter.toLowerCase());
/** The word as it stands in a stored payload: quick to look for, before a payload is read. */
const stored = (word: string) => JSON.stringify(word).slice(1, -1);

/** Finds words in everything that a person can still read, newest first. */
export function createSearch(
  { store }: ServiceContext,
  sides: ConversationSides,
  toRecord: ToRecord,
) {
  /** Messages of one conversation go by their place in it, those of all by the order of their writing. */
  const placeIn = (only: number | undefined) => (only === undefined ? 'm.rowid' : 'm.seq');
  const rowsBetween = (only: number | undefined) => {
    const place = placeIn(only);
    // A cross join keeps this order: from the messages of the step to this person's side of them.
    return `FROM im_messages m CROSS JOIN im_views v ON v.user = ? AND v.conversation = m.conversation
      WHERE ${place} < ? AND ${place} >= ? ${only === undefined ? '' : 'AND m.conversation = ?'}
        AND m.seq > v.clearedSeq AND m.seq <= coalesce(v.untilSeq, m.seq)
        AND m.revoker IS NULL AND m.type IN ('TIMTextElem', 'TIMFileElem')
        AND NOT EXISTS (SELECT 1 FROM im_hidden h
          WHERE h.user = v.user AND h.conversation = m.conversation AND h.seq = m.seq)`;
  };

  /** The place where the next step ends, so that it keeps to `MOST_ROWS` and `MOST_BYTES`. */
  const endOfStep = (user: string, below: number, only: number | undefined): number => {
    const lowest = below - MOST_ROWS;
    const tooMuch = store.get<{ place: number | null }>(
      `SELECT max(place) AS place FROM (
         SELECT ${placeIn(only)} AS place, octet_length(m.payload) AS size,
           sum(octet_length(m.payload)) OVER (ORDER BY ${placeIn(only)} DESC) AS together
         ${rowsBetween(only)}) WHERE together - size > ?`,
      user,
      below,
      lowest,
      ...(only === undefined ? [] : [only]),
      MOST_BYTES,
    );
    return (tooMuch?.place ?? lowest - 1) + 1;
  };

  return (
    user: string,
    request: ServiceCalls['searchMessages']['request'],
  ): ServiceCalls['searchMessages']['result'] => {
    const words = request.keywordList.map((word) => lower(word.trim())).filter(Boolean);
    if (words.length === 0) return { totalCount: 0, found: [] };
    const { conversationID } = request;
    const only = conversationID ? sides.require(user, conversationID).conversation : undefined;
    const matches = words
      .map(() => `(instr(lower(m.payload), ?) AND instr(${WORDS}, ?))`)
      .join(request.matchAll ? ' AND ' : ' OR ');
    const sql = `SELECT m.*, ${placeIn(only)} AS place ${rowsBetween(only)} AND (${matches})
      ORDER BY ${placeIn(only)} DESC LIMIT ?`;
    const sought = words.flatMap((word) => [lower(stored(word)), word]);

    const rows: MessageRow[] = [];
    const began = performance.now();
    const start = Number(request.cursor) || Infinity;
    // Everything below this place is still to be looked at.
    let below = Math.min(start, newestPlace(only) + 1);
    // At least one step, or a busy machine would get no further.
    do {
      const wanted = PAGE - rows.length;
      const end = endOfStep(user, below, only);
      const found = store.all<MessageRow & { place: number }>(
        sql,
        user,
        below,
        end,
        ...(only === undefined ? [] : [only]),
        ...sought,
        wanted,
      );
      rows.push(...found);
      below = found.length === wanted ? (found.at(-1)?.place ?? 1) : end;
    } while (below > 1 && rows.length < PAGE && performance.now() - began < LONGEST_MS);

    const byConversation = new Map<string, ServiceMessage[]>();
    for (const row of rows) {
      const side = sides.find(user, row.conversation);
      if (!side) continue;
      const message = toRecord(row, side);
      const together = byConversation.get(message.conversationID);
      if (together) together.push(message);
      else byConversation.set(message.conversationID, [message]);
    }
    return {
      ...(below > 1 && { cursor: String(below) }),
      ...(below <= 1 && start === Infinity && { totalCount: rows.length }),
      found: [...byConversation].map(([of, messageList]) => ({
        conversationID: of,
        messageCount: messageList.length,
        messageList,
      })),
    };
  };

  function newestPlace(only: number | undefined): number {
    const newest =
      only === undefined
        ? store.get<{ place: number | null }>('SELECT max(rowid) AS place FROM im_messages')
        : store.get<{ place: number }>(
            'SELECT lastSeq AS place FROM im_conversations WHERE id = ?',
            only,
          );
    return newest?.place ?? 0;
  }
}
