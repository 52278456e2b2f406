import { readMessageType } from '@/chat/core/readMessageType';
import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { asRecord, asText } from '@/foundation/api/records';
import { withIMAction } from '@/foundation/chat/chatClient';
import { delay } from '@/foundation/flow/withTimeout';
import type { Translate } from '@/foundation/i18n/texts';
import { TYPES } from '@/platform/im/constants';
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

/** A result in the form of all messages; one of a type that nobody knows counts as a text. */
function readHit(hit: IMMessage): IMMessage {
  const type = readMessageType(hit.type) ?? TYPES.MSG_TEXT;
  const payload = asRecord(hit.payload);
  if (type !== TYPES.MSG_TEXT) return { ...hit, type, payload } as unknown as IMMessage;
  return { ...hit, type, payload: { text: asText(payload.text) ?? '' } };
}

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
  // The results come chat by chat.
  const messages = data.searchResultList
    .flatMap(({ messageList }) => messageList.map(readHit))
    .sort((a, b) => b.time - a.time);
  // A service that repeats its cursor has no more results.
  const hasMore = messages.length > 0 && data.cursor !== cursor;
  return { messages, next: hasMore ? data.cursor : undefined };
}

/** Searches the history itself. Also finds kinds of messages by their names, such as "image". */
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
    // A pause between two pages keeps the app responsive.
    await delay(0);
  }
  return { messages: found };
}

/** The chat service names this many people at a time. */
const MOST_PEOPLE = 200;

/** Names and pictures by id. */
export async function findSenders(userIDs: readonly string[]) {
  const { data } = await withIMAction({
    actionName: 'chat-search-load-user-profile',
    run: (chat) => chat.getUserProfile({ userIDList: userIDs.slice(0, MOST_PEOPLE) }),
  });
  return new Map(data.map((person) => [person.userID, person]));
}

interface Wanted {
  /** Without it every conversation is searched. */
  conversationID?: string;
  word: string;
  cursor: string;
}

/** Searches messages for a word. "0" is the first cursor; each page has the next one. */
export async function searchChat(
  { conversationID, word, cursor }: Wanted,
  t: Translate,
): Promise<SearchPage> {
  try {
    return await searchCloudPage(conversationID, word, cursor);
  } catch (error) {
    // A later page can't be replaced by a search through the history, whose order differs.
    if (cursor !== '0' || !conversationID) throw error;
    console.warn('[chat] the service can not search, the history is read instead', error);
    return searchByLoadingAllHistory(conversationID, word, t);
  }
}
