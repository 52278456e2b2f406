import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { Composer } from './composers';

/** Hands the answered message to the next send of the open conversation, which takes it along. */
export function takeAnswer({ state, change, conversationID }: Composer): void {
  if (TUIStore.getData(StoreName.CONV, 'currentConversationID') !== conversationID) return;
  const { replyTo: message } = state.get();
  TUIStore.update(StoreName.CHAT, 'quoteMessage', message ? { message, type: 'quote' } : undefined);
  if (message) change({ replyTo: null });
}
