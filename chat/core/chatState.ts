import { subscribeIMReadyOrReconnect } from '@/foundation/chat/chatClient';
import { createStore, type Store } from '@/foundation/flow/store';
import { StoreName } from '@/platform/im/constants';
import { TUIGroupService, TUIStore } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { isGroupConversation, peerOf } from '@/platform/im/conversationIds';

/** The callbacks that the screen around the chat provides. */
export interface ChatProperties {
  navigateBack?(): void;
  navigateToChatSetting?(): void;
}

export interface ChatContextValue extends ChatProperties {
  currentConversation: ChatConversation | undefined;
  /** The message that flashes after a search or a tap on a quote; "" for none. */
  hightedMessageID: string;
  setHightedMessageID(messageID: string): void;
}

/** Returns the same object when nothing in it changes, so that nothing renders again. */
function changed<T extends object>(current: T, change: Partial<T>): T {
  const keys = Object.keys(change) as (keyof T)[];
  return keys.every((key) => Object.is(current[key], change[key]))
    ? current
    : { ...current, ...change };
}

export interface OpenChatState {
  store: Store<ChatContextValue>;
  change(change: Partial<ChatContextValue>): void;
  /** Follows the engine's open conversation until the returned function is called. */
  follow(): () => void;
}

export function createChatState(properties: ChatProperties): OpenChatState {
  const change = (next: Partial<ChatContextValue>): void =>
    store.set((current) => changed(current, next));
  const store: Store<ChatContextValue> = createStore<ChatContextValue>({
    ...properties,
    // Read at once, so that the first picture already shows the conversation.
    currentConversation: TUIStore.getData(StoreName.CONV, 'currentConversation'),
    hightedMessageID: '',
    setHightedMessageID: (hightedMessageID) => change({ hightedMessageID }),
  });
  const onConversationID = (id: string) => {
    if (!isGroupConversation(id)) return;
    TUIGroupService.switchGroup(peerOf(id)).catch((error: unknown) =>
      console.warn('[chat] group profile not read', error),
    );
  };
  return {
    store,
    change,
    follow() {
      const ends = [
        TUIStore.watch(StoreName.CONV, {
          currentConversation: (currentConversation) => change({ currentConversation }),
          currentConversationID: onConversationID,
        }),
        // A group that was opened offline has no profile yet: it is read once there is a connection.
        subscribeIMReadyOrReconnect(() => {
          if (TUIStore.getData(StoreName.GRP, 'currentGroup')) return;
          onConversationID(TUIStore.getData(StoreName.CONV, 'currentConversationID'));
        }),
      ];
      return () => ends.forEach((end) => end());
    },
  };
}
