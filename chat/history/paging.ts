import { serialQueue } from '@/foundation/flow/serialQueue';
import { delay, withTimeout } from '@/foundation/flow/withTimeout';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { compareMessages } from '@/platform/im/messageOrder';
import type { IMMessage, MessageModel } from '@/platform/im/models';
import { waitForIMChat } from '@/chat/session/imSession';
import {
  getMessageStableId,
  newestMessageMarker,
  sortMessagesChronologically,
  type ConversationAnchor,
} from './messageMarkers';

export interface MessagePage {
  messages: IMMessage[];
  /** Asks for the next older page; "" when there is none. */
  nextReqMessageID: string;
  isCompleted: boolean;
}

export type SkipWriteReason = 'not-current' | 'history-inflight' | 'none-missing';

export interface MergeResult {
  messages: readonly IMMessage[];
  updatedStore: boolean;
  skipWriteReason: SkipWriteReason | null;
}

export interface ConversationSyncResult extends MergeResult {
  nextReqMessageID: string;
  isCompleted: boolean;
}

/** How long a merge waits for the open list to finish loading older messages. */
const LONGEST_HISTORY_WAIT_MS = 4000;
/** Messages read at a time on the way back to a known one. */
const MISSED_PAGE = 100;

export const readChatStoreMessageList = (): MessageModel[] =>
  TUIStore.getData(StoreName.CHAT, 'messageList');

export const readCurrentConversationID = (): string =>
  TUIStore.getData(StoreName.CONV, 'currentConversationID').trim();

// ---- what is under way, by conversation ----

function inFlight(onIdle?: (conversationID: string) => void) {
  const counts = new Map<string, number>();
  return {
    has: (id: string) => (counts.get(id.trim()) ?? 0) > 0,
    begin(id: string) {
      const key = id.trim();
      if (key) counts.set(key, (counts.get(key) ?? 0) + 1);
    },
    end(id: string) {
      const key = id.trim();
      const left = (counts.get(key) ?? 0) - 1;
      if (left > 0) return void counts.set(key, left);
      if (counts.delete(key)) onIdle?.(key);
    },
  };
}

const idleListeners = new Set<(conversationID: string) => void>();
const historyLoads = inFlight();
const latestSyncs = inFlight((id) => [...idleListeners].forEach((listener) => listener(id)));

export const beginHistoryLoadInFlight = historyLoads.begin;
export const endHistoryLoadInFlight = historyLoads.end;
export const isHistoryLoadInFlight = historyLoads.has;
export const isLatestSyncInFlight = latestSyncs.has;

export function subscribeLatestSyncBecameIdle(listener: (id: string) => void): () => void {
  idleListeners.add(listener);
  return () => void idleListeners.delete(listener);
}

// ---- reading ----

export async function fetchConversationMessagePage(
  conversationID: string,
  cursor = '',
  { timeoutMs = 8000, count }: { timeoutMs?: number; count?: number } = {},
): Promise<MessagePage> {
  const id = conversationID.trim();
  if (!id) return { messages: [], nextReqMessageID: '', isCompleted: true };
  const chat = await waitForIMChat({ retries: 12, intervalMs: 200 });
  if (!chat) throw new Error('IM chat.getMessageList unavailable');
  if (!chat.isReady()) throw new Error('IM chat not ready');
  const nextReqMessageID = cursor.trim() || undefined;
  const { data } = await withTimeout(
    chat.getMessageList({ conversationID: id, nextReqMessageID, count }),
    Math.max(500, timeoutMs),
    () => new Error('getMessageList_TIMEOUT'),
  );
  return {
    messages: data.messageList,
    nextReqMessageID: data.nextReqMessageID.trim(),
    isCompleted: data.isCompleted,
  };
}

// ---- writing ----

/** Adds what the open list lacks, in one step: test and write can't be parted by anything. */
export function mergeMissingLatestMessagesIntoStore(
  conversationID: string,
  messages: readonly IMMessage[],
): MergeResult {
  const id = conversationID.trim();
  const skip = (skipWriteReason: SkipWriteReason, left = messages) => ({
    messages: left,
    updatedStore: false,
    skipWriteReason,
  });
  if (!id || id !== readCurrentConversationID()) return skip('not-current');
  if (isHistoryLoadInFlight(id)) return skip('history-inflight');
  const present = readChatStoreMessageList();
  const known = new Set(present.map(getMessageStableId));
  const missing = messages.filter((message) => {
    const stableId = getMessageStableId(message);
    if (!stableId || known.has(stableId)) return false;
    known.add(stableId);
    return true;
  });
  if (missing.length === 0) return skip('none-missing', present);
  const merged = sortMessagesChronologically([...present, ...missing]);
  TUIStore.update(StoreName.CHAT, 'messageList', merged);
  return { messages: merged, updatedStore: true, skipWriteReason: null };
}

/** The same, after the open list has finished loading older messages. */
export async function mergePageIntoCurrentConversation(
  conversationID: string,
  messages: readonly IMMessage[],
): Promise<MergeResult> {
  const id = conversationID.trim();
  const deadline = Date.now() + LONGEST_HISTORY_WAIT_MS;
  while (id && id === readCurrentConversationID() && isHistoryLoadInFlight(id)) {
    if (Date.now() >= deadline) break;
    await delay(50);
  }
  return mergeMissingLatestMessagesIntoStore(id, messages);
}

/** Whether nothing can be missing between these messages and the open list. */
function joinsOpenList(id: string, [oldest]: readonly IMMessage[]): boolean {
  if (!oldest || id !== readCurrentConversationID()) return true;
  const sent = readChatStoreMessageList().filter(({ status }) => status === 'success');
  const [first] = sent;
  // A newer one in common proves nothing: it may have come in live, behind the gap.
  return !first || compareMessages(oldest, first) <= 0 || sent.some(({ ID }) => ID === oldest.ID);
}

/** The newest messages, back to where the open list has them all. */
async function fetchMissed(id: string): Promise<MessagePage> {
  let page = await fetchConversationMessagePage(id);
  let { messages } = page;
  while (!joinsOpenList(id, messages) && !page.isCompleted && page.nextReqMessageID) {
    page = await fetchConversationMessagePage(id, page.nextReqMessageID, { count: MISSED_PAGE });
    messages = [...page.messages, ...messages];
  }
  return { ...page, messages };
}

export async function syncLatestConversationMessages(
  conversationID: string,
): Promise<ConversationSyncResult> {
  const id = conversationID.trim();
  if (!id) {
    const nothing = { messages: [], updatedStore: false, skipWriteReason: null };
    return { ...nothing, nextReqMessageID: '', isCompleted: false };
  }
  latestSyncs.begin(id);
  try {
    const { messages, nextReqMessageID, isCompleted } = await fetchMissed(id);
    const merged = await mergePageIntoCurrentConversation(id, messages);
    return { ...merged, nextReqMessageID, isCompleted };
  } finally {
    latestSyncs.end(id);
  }
}

const queues = new Map<string, ReturnType<typeof serialQueue>>();

/** One task of a conversation after another; conversations do not wait for each other. */
export function enqueueConversationSync<T>(
  conversationID: string,
  task: () => Promise<T>,
): Promise<T> {
  const key = conversationID.trim();
  let enqueue = queues.get(key);
  if (!enqueue) queues.set(key, (enqueue = serialQueue()));
  return enqueue(task);
}

export async function alignCurrentConversationLatest(
  conversationID: string,
  { source = 'align' } = {},
): Promise<ConversationSyncResult & { conversationID: string; source: string }> {
  const id = conversationID.trim();
  const result = await enqueueConversationSync(id, () => syncLatestConversationMessages(id));
  const { updatedStore, skipWriteReason, messages } = result;
  console.info(
    `[chat] align-latest source=${source} conversationID=${id} updatedStore=${updatedStore}` +
      ` skip=${skipWriteReason ?? '-'} msgCount=${messages.length}`,
  );
  return { ...result, conversationID: id, source };
}

export function captureConversationAnchor(
  conversationID: string,
  messages?: readonly IMMessage[],
): ConversationAnchor {
  const id = conversationID.trim();
  const isOpen = id !== '' && id === readCurrentConversationID();
  const marker = newestMessageMarker(messages ?? (isOpen ? readChatStoreMessageList() : []));
  return { conversationID: id, ...marker, capturedAt: Date.now(), emptyAtCapture: !marker };
}
