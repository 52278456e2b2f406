import type { ServiceCalls, ServiceMessage } from '@/platform/im/protocol';
import type { Ground } from '@/local/im/ground';
import type { MessageRow } from './messageRow';
import type { ToRecord } from './records';
import type { Views } from './views';

const PAGE = 100;
/** A longer search goes on when it is asked to: others get their turn between. */
const LONGEST_MS = 8;
/** Nobody knows how long the messages are: a few are looked at first, then more at once while that is quick. */
const FIRST_STEP = 4;
const QUICK_MS = 1;

/** What people look for: the words of a text and the names of files. */
const WORDS = `lower(coalesce(m.payload ->> '$.text', m.payload ->> '$.fileName', ''))`;

const lower = (word: string) => word.replace(/[A-Z]/g, (letter) => letter.toLowerCase());
/** The word as it stands in a stored payload: quick to look for, before a payload is read. */
const stored = (word: string) => JSON.stringify(word).slice(1, -1);

/** Finds words in everything that a person can still read, newest first. */
export function createSearch({ store }: Ground, views: Views, toRecord: ToRecord) {
  /** Messages of one conversation go by their place in it, those of all by the order of their writing. */
  const rowsBetween = (only: number | undefined, matches: string) => {
    const place = only === undefined ? 'm.rowid' : 'm.seq';
    // A cross join keeps this order: from the messages of the step to this person's side of them.
    return `SELECT m.*, ${place} AS place FROM im_messages m CROSS JOIN im_views v
        ON v.user = ? AND v.conversation = m.conversation
      WHERE ${place} < ? AND ${place} >= ? ${only === undefined ? '' : 'AND m.conversation = ?'}
        AND m.seq > v.clearedSeq AND m.seq <= coalesce(v.untilSeq, m.seq)
        AND m.revoker IS NULL AND m.type IN ('TIMTextElem', 'TIMFileElem') AND (${matches})
        AND NOT EXISTS (SELECT 1 FROM im_hidden h
          WHERE h.user = v.user AND h.conversation = m.conversation AND h.seq = m.seq)
      ORDER BY ${place} DESC LIMIT ?`;
  };

  return (
    user: string,
    request: ServiceCalls['searchMessages']['request'],
  ): ServiceCalls['searchMessages']['result'] => {
    const words = request.keywordList.map((word) => lower(word.trim())).filter(Boolean);
    if (words.length === 0) return { totalCount: 0, found: [] };
    const { conversationID } = request;
    const only = conversationID ? views.require(user, conversationID).conversation : undefined;
    const matches = words
      .map(() => `(instr(lower(m.payload), ?) AND instr(${WORDS}, ?))`)
      .join(request.matchAll ? ' AND ' : ' OR ');
    const sql = rowsBetween(only, matches);
    const sought = words.flatMap((word) => [lower(stored(word)), word]);

    const rows: MessageRow[] = [];
    const began = performance.now();
    const start = Number(request.cursor) || Infinity;
    // Everything below this place is still to be looked at.
    let below = Math.min(start, newestPlace(only) + 1);
    for (let step = FIRST_STEP; below > 1 && rows.length < PAGE;) {
      const from = performance.now();
      if (from - began > LONGEST_MS) break;
      const wanted = PAGE - rows.length;
      const found = store.all<MessageRow & { place: number }>(
        sql,
        user,
        below,
        below - step,
        ...(only === undefined ? [] : [only]),
        ...sought,
        wanted,
      );
      rows.push(...found);
      below = found.length === wanted ? (found.at(-1)?.place ?? 1) : below - step;
      if (performance.now() - from < QUICK_MS) step *= 4;
    }

    const byConversation = new Map<string, ServiceMessage[]>();
    for (const row of rows) {
      const view = views.find(user, row.conversation);
      if (!view) continue;
      const message = toRecord(row, view);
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
