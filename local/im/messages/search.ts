import type { ServiceCalls, ServiceMessage } from '@/platform/im/protocol';
import type { Ground } from '@/local/im/ground';
import type { MessageRow, ToRecord } from './records';
import type { Views } from './views';

const PAGE = 100;

/** What people look for: the words of a text and the names of files. */
const WORDS = `coalesce(m.payload ->> '$.text', m.payload ->> '$.fileName', '')`;

const containing = (word: string) => `%${word.replace(/[\\%_]/g, '\\$&')}%`;
/** The word as it stands in a stored payload: quick to look for, before a payload is read. */
const stored = (word: string) => JSON.stringify(word).slice(1, -1);

/** Finds words in everything that a person can still read, newest first. */
export function createSearch({ store }: Ground, views: Views, toRecord: ToRecord) {
  return (
    user: string,
    request: ServiceCalls['searchMessages']['request'],
  ): ServiceCalls['searchMessages']['result'] => {
    const words = request.keywordList.map((word) => word.trim()).filter(Boolean);
    if (words.length === 0) return { totalCount: 0, found: [] };
    const { conversationID } = request;
    const only = conversationID ? [views.require(user, conversationID).conversation] : [];
    const matches = words
      .map(() => `(m.payload LIKE ? ESCAPE '\\' AND ${WORDS} LIKE ? ESCAPE '\\')`)
      .join(request.matchAll ? ' AND ' : ' OR ');
    const skipped = Number(request.cursor) || 0;
    const found = store.all<MessageRow>(
      `SELECT m.* FROM im_views v JOIN im_messages m ON m.conversation = v.conversation
       WHERE v.user = ? ${only.length > 0 ? 'AND v.conversation = ?' : ''}
         AND m.seq > v.clearedSeq AND m.seq <= coalesce(v.untilSeq, m.seq)
         AND m.revoker IS NULL AND m.type IN ('TIMTextElem', 'TIMFileElem') AND (${matches})
         AND NOT EXISTS (SELECT 1 FROM im_hidden h
           WHERE h.user = v.user AND h.conversation = m.conversation AND h.seq = m.seq)
       ORDER BY ${only.length > 0 ? '' : 'm.time DESC,'} m.seq DESC LIMIT ? OFFSET ?`,
      user,
      ...only,
      ...words.flatMap((word) => [containing(stored(word)), containing(word)]),
      // One more than wanted tells whether there is anything older, without looking at all of it.
      PAGE + 1,
      skipped,
    );
    const rows = found.slice(0, PAGE);
    const next = skipped + rows.length;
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
      ...(found.length > PAGE ? { cursor: String(next) } : { totalCount: next }),
      found: [...byConversation].map(([of, messageList]) => ({
        conversationID: of,
        messageCount: messageList.length,
        messageList,
      })),
    };
  };
}
