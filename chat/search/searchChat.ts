import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { withIMAction } from '@/foundation/chat/chatClient';
import { delay } from '@/foundation/flow/withTimeout';
import type { Translate } from '@/foundation/i18n/texts';
import type { IMMessage } from '@/platform/im/models/messages';

/** A part of the hits, newest first. */
export interface SearchPage {
  messages: IMMessage[];
  /** Leads to older hits; missing when there are none. */
  next?: string;
}

/** Of the history that is read when the service can't search. */
const MOST_READ = 3000;
const READ_AT_ONCE = 200;

async function searchCloudPage(conversationID: string | undefined, word: string, cursor: string) {
  const { data } = await withIMAction({
    actionName: 'search-cloud-messages',
    run: (chat) =>
      chat.searchCloudMessages({
        conversationID,
        keywordList: [word],
        keywordListMatchType: 'or',
        cursor,
      }),
  });
  // They come chat by chat.
  const messages = data.searchResultList
    .flatMap(({ messageList }) => messageList)
    .sort((a, b) => b.time - a.time);
  // A service that repeats itself has nothing more to say.
  const hasMore = messages.length > 0 && data.cursor !== cursor;
  return { messages, next: hasMore ? data.cursor : undefined };
}

/** Also finds kinds by their names, such as "image". */
async function searchByLoadingAllHistory(conversationID: string, word: string, t: Translate) {
  const wanted = word.toLowerCase();
  const found: IMMessage[] = [];
  let from: string | undefined;
  for (let read = 0; read < MOST_READ; read += READ_AT_ONCE) {
    const nextReqMessageID = from;
    const { data } = await withIMAction({
      actionName: 'load-message-list-for-search',
      run: (chat) => chat.getMessageList({ conversationID, nextReqMessageID, count: READ_AT_ONCE }),
    });
    const isHit = (message: IMMessage) =>
      !message.isRevoked && wordsOfMessage(message, t).toLowerCase().includes(wanted);
    found.push(...data.messageList.filter(isHit).reverse());
    if (data.isCompleted || !data.nextReqMessageID) break;
    from = data.nextReqMessageID;
    // Keys and touches are answered between two pages.
    await delay(0);
  }
  return { messages: found };
}

interface Wanted {
  /** Without it every conversation is searched. */
  conversationID?: string;
  word: string;
  cursor: string;
}

/** Looks for a word in what was said; "0" begins, then the page says how it goes on. */
export async function searchChat(
  { conversationID, word, cursor }: Wanted,
  t: Translate,
): Promise<SearchPage> {
  try {
    return await searchCloudPage(conversationID, word, cursor);
  } catch (error) {
    // Later pages belong to the service's own order.
    if (cursor !== '0' || !conversationID) throw error;
    console.warn('[chat] the service can not search, the history is read instead', error);
    return searchByLoadingAllHistory(conversationID, word, t);
  }
}
