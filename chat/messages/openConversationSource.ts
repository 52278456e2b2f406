import {
  alignCurrentConversationLatest,
  readChatStoreMessageList,
} from '@/chat/history/currentConversation';
import { restoreFailedSends } from '@/chat/sending/sendFailures';
import { StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { MessageSource } from './listController';

const isOpen = (conversationID: string) =>
  TUIStore.getData(StoreName.CONV, 'currentConversationID') === conversationID;

/** The engine's open conversation; once another one is open, this one stays as it was. */
export function openConversationSource(conversationID: string): MessageSource<ChatMessage> {
  let messages: readonly ChatMessage[] = [];
  let from: readonly ChatMessage[] | undefined;
  return {
    messages() {
      const all = readChatStoreMessageList();
      if (all === from || !isOpen(conversationID)) return messages;
      from = all;
      messages = all.some(({ isDeleted }) => isDeleted)
        ? all.filter(({ isDeleted }) => !isDeleted)
        : all;
      return messages;
    },
    // Older messages can be loaded only once the service has sent the newest ones.
    isCompleted: () =>
      !isOpen(conversationID) ||
      TUIStore.getData(StoreName.CHAT, 'isCompleted') ||
      TUIStore.getData(StoreName.CHAT, 'historyCursor') === '',
    oldestBoundary: () => TUIStore.getData(StoreName.CHAT, 'historyCursor'),
    loadMoreMessage: () => TUIChatService.getMessageList(),
    async align() {
      // Messages in memory are kept up to date all the time; those stored on the device show until the service answers.
      const isKnown = readChatStoreMessageList().some(({ sequence }) => sequence !== undefined);
      const isCompleted = TUIStore.getData(StoreName.CHAT, 'isCompleted');
      if (!isKnown && !isCompleted) await alignCurrentConversationLatest(conversationID);
      // Only an open chat tells which are still on their way. The next opening restores the others.
      if (!isOpen(conversationID)) return;
      await restoreFailedSends(conversationID, (ID) => TUIStore.getMessageModel(ID) !== undefined);
    },
  };
}
