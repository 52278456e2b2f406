/*
 * Builds one SQL condition from the request and uses it twice, to count all matches and to fetch
 * one page of them. The rows then become messages grouped by conversation, and the cursor is
 * simply the number of rows already passed.
 */
import type { Store } from '@/local/store/database';
import type { ServiceCalls, ServiceMessage } from '@/platform/im/protocol';
import type { MessageRow, ToRecord } from './records';
import type { Views } from './views';

const PAGE = 20;
const LARGEST_PAGE = 100;

/** What people look for: the words of a text and the names of files. */
const WORDS = `coalesce(m.payload ->> '$.text', m.payload ->> '$.fileName', '')`;

/**
 * Escapes the wildcards of LIKE, so that they match literally: "50%" becomes "%50\%%".
 */
const containing = (word: string) => `%${word.replace(/[\\%_]/g, '\\$&')}%`;

/** Finds words in everything that a person can still read, newest first. */
export function createSearch(store: Store, views: Views, toRecord: ToRecord) {
  return (
    user: string,
    request: ServiceCalls['searchMessages']['request'],
  ): ServiceCalls['searchMessages']['result'] => {
    // Blank words have to go, since their pattern "%%" would match every text.
    const words = request.keywordList.map((word) => word.trim()).filter(Boolean);
    if (words.length === 0) return { totalCount: 0, found: [] };
    const { conversationID } = request;
    const only = conversationID ? views.require(user, conversationID).conversation : undefined;
    const matches = words
      .map(() => `${WORDS} LIKE ? ESCAPE '\\'`)
      .join(request.matchAll ? ' AND ' : ' OR ');
    // The view bounds what is found: with clearedSeq 10 and untilSeq 15, only messages 11 to 15
    // count. A null untilSeq sets no upper bound.
    const where = `FROM im_views v JOIN im_messages m ON m.conversation = v.conversation
      WHERE v.user = ? ${only === undefined ? '' : 'AND v.conversation = ?'}
        AND m.seq > v.clearedSeq AND m.seq <= coalesce(v.untilSeq, m.seq)
        AND m.revoker IS NULL AND m.type IN ('TIMTextElem', 'TIMFileElem') AND (${matches})
        AND NOT EXISTS (SELECT 1 FROM im_hidden h
          WHERE h.user = v.user AND h.conversation = m.conversation AND h.seq = m.seq)`;
    // Follows the order of the question marks in the condition: user, conversation if given, then
    // one pattern per word.
    const values = [user, ...(only === undefined ? [] : [only]), ...words.map(containing)];

    const total = store.get<{ count: number }>(`SELECT count(*) AS count ${where}`, ...values);
    const totalCount = total?.count ?? 0;
    const skipped = Number(request.cursor) || 0;
    const rows = store.all<MessageRow>(
      `SELECT m.* ${where} ORDER BY m.time DESC, m.seq DESC LIMIT ? OFFSET ?`,
      ...values,
      Math.min(request.count ?? PAGE, LARGEST_PAGE),
      skipped,
    );
    // A Map keeps insertion order, so conversations appear by their newest match on this page, and
    // messageCount covers this page only.
    const byConversation = new Map<string, ServiceMessage[]>();
    for (const row of rows) {
      const view = views.find(user, row.conversation);
      if (!view) continue;
      const message = toRecord(row, view);
      const together = byConversation.get(message.conversationID);
      if (together) together.push(message);
      else byConversation.set(message.conversationID, [message]);
    }
    // Counts fetched rows, even those skipped for want of a view, to stay in step with OFFSET: 20
    // skipped and 20 fetched of 45 give the cursor "40".
    const next = skipped + rows.length;
    return {
      totalCount,
      ...(rows.length > 0 && next < totalCount && { cursor: String(next) }),
      found: [...byConversation].map(([of, messageList]) => ({
        conversationID: of,
        messageCount: messageList.length,
        messageList,
      })),
    };
  };
}
