import { withTimeout } from '@/foundation/flow/withTimeout';
import { StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';

const ALIGN_PATIENCE_MS = 8000;

export const readChatStoreMessageList = (): ChatMessage[] =>
  TUIStore.getData(StoreName.CHAT, 'messageList');

export const readCurrentConversationID = (): string =>
  TUIStore.getData(StoreName.CONV, 'currentConversationID').trim();

/** Reads the messages that the open list has missed; simultaneous callers share the answer. */
export async function alignCurrentConversationLatest(conversationID: string): Promise<void> {
  const id = conversationID.trim();
  if (id) await withTimeout(TUIChatService.align(id), ALIGN_PATIENCE_MS);
}
