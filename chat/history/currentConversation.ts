import { withTimeout } from '@/foundation/flow/withTimeout';
import { StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';

const ALIGN_PATIENCE_MS = 8000;

export const readChatStoreMessageList = (): ChatMessage[] =>
  TUIStore.getData(StoreName.CHAT, 'messageList');

export const readCurrentConversationID = (): string =>
  TUIStore.getData(StoreName.CONV, 'currentConversationID').trim();

/** Reads what the open list has missed; who asks meanwhile waits for the same answer. */
export async function alignCurrentConversationLatest(conversationID: string): Promise<void> {
  const id = conversationID.trim();
  if (id) await withTimeout(TUIChatService.align(id), ALIGN_PATIENCE_MS);
}
