import { AppError } from '@/foundation/errors/appError';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { IMMessage, MessageModel } from '@/platform/im/models';
import { waitForIMChat } from '@/foundation/chat/chatService';
import { getMessageStableId, newestMessageMarker, type ConversationAnchor } from './messageMarkers';

export interface MessagePage {
  messages: IMMessage[];
  /** Asks for the next older page; "" when there is none. */
  nextReqMessageID: string;
  isCompleted: boolean;
}

export type SkipWriteReason = 'not-current' | 'none-missing';

export interface MergeResult {
  messages: readonly IMMessage[];
  updatedStore: boolean;
  skipWriteReason: SkipWriteReason | null;
}

const ALIGN_PATIENCE_MS = 8000;

export const readChatStoreMessageList = (): MessageModel[] =>
  TUIStore.getData(StoreName.CHAT, 'messageList');

export const readCurrentConversationID = (): string =>
  TUIStore.getData(StoreName.CONV, 'currentConversationID').trim();

export async function fetchConversationMessagePage(
  conversationID: string,
  cursor = '',
  { timeoutMs = 8000, count }: { timeoutMs?: number; count?: number } = {},
): Promise<MessagePage> {
  const id = conversationID.trim();
  if (!id) return { messages: [], nextReqMessageID: '', isCompleted: true };
  const chat = await waitForIMChat(2400);
  if (!chat) throw new AppError('offline', undefined, 'IM chat.getMessageList unavailable');
  if (!chat.isReady()) throw new AppError('offline', undefined, 'IM chat not ready');
  const nextReqMessageID = cursor.trim() || undefined;
  const { data } = await withTimeout(
    chat.getMessageList({ conversationID: id, nextReqMessageID, count }),
    Math.max(500, timeoutMs),
    () => new AppError('timeout', undefined, 'getMessageList_TIMEOUT'),
  );
  return {
    messages: data.messageList,
    nextReqMessageID: data.nextReqMessageID.trim(),
    isCompleted: data.isCompleted,
  };
}

/** Adds what the open list lacks; the engine puts it in its place. */
export function mergePageIntoCurrentConversation(
  conversationID: string,
  messages: readonly IMMessage[],
): MergeResult {
  const id = conversationID.trim();
  if (!id || id !== readCurrentConversationID()) {
    return { messages, updatedStore: false, skipWriteReason: 'not-current' };
  }
  const present = readChatStoreMessageList();
  const known = new Set(present.map(getMessageStableId));
  const missing = messages.filter((message) => !known.has(getMessageStableId(message)));
  if (missing.length === 0) {
    return { messages: present, updatedStore: false, skipWriteReason: 'none-missing' };
  }
  TUIChatService.show(missing);
  return { messages: readChatStoreMessageList(), updatedStore: true, skipWriteReason: null };
}

/** Reads what the open list has missed; who asks meanwhile waits for the same answer. */
export async function alignCurrentConversationLatest(conversationID: string): Promise<void> {
  const id = conversationID.trim();
  if (id) await withTimeout(TUIChatService.align(id), ALIGN_PATIENCE_MS);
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
