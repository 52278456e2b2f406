import type { ComponentType, RefObject } from 'react';
import { createStore, type Store } from '@/foundation/flow/store';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIChatService, TUIGroupService, TUIStore } from '@/platform/im/engine';
import type { ConversationModel, MessageModel } from '@/platform/im/models';

export interface MessageListHandle {
  scrollToIndex(target: { index: number; animated?: boolean; viewPosition?: number }): void;
}

/** What the screen around the chat decides. */
export interface ChatProperties {
  navigateBack?(): void;
  navigateToChatSetting?(): void;
  /** Draws custom messages; `data` is the text of those that it does not know. */
  CustomElement?: ComponentType<{ message: MessageModel; data: string }>;
}

/** What the pieces of an open chat tell each other; each has its setter in `ChatContextValue`. */
interface SharedState {
  /** The list keeps to the newest message. */
  scrollToBottomDefault: boolean;
  hightedMessageID: string;
  messageListRef: RefObject<MessageListHandle | null>;
}
type Setters = {
  [Key in keyof SharedState as `set${Capitalize<Key>}`]: (value: SharedState[Key]) => void;
};

export interface ChatContextValue extends ChatProperties, SharedState, Setters {
  currentConversation: ConversationModel | undefined;
  /** Oldest first, without deleted ones. */
  messageList: readonly MessageModel[];
  /** The last change only added messages at the end. */
  receivedNewMessage: boolean;
  /** Older messages are on their way. */
  refreshing: boolean;
  /** Resolves once the next older page is in the list, or could not be had. */
  loadMoreMessage(): Promise<void>;
}

/** The same object when nothing in it changes, so that nobody draws for nothing. */
function changed<T extends object>(current: T, change: Partial<T>): T {
  const keys = Object.keys(change) as (keyof T)[];
  return keys.every((key) => Object.is(current[key], change[key]))
    ? current
    : { ...current, ...change };
}

const withoutDeleted = (messages: readonly MessageModel[]) =>
  messages.some(({ isDeleted }) => isDeleted)
    ? messages.filter(({ isDeleted }) => !isDeleted)
    : messages;

export interface OpenChatState {
  store: Store<ChatContextValue>;
  change(change: Partial<ChatContextValue>): void;
  /** Follows the engine's open conversation until the returned function is called. */
  follow(): () => void;
}

export function createChatState(properties: ChatProperties): OpenChatState {
  const change = (next: Partial<ChatContextValue>): void =>
    store.set((current) => changed(current, next));
  const setter =
    <Key extends keyof SharedState>(key: Key) =>
    (value: SharedState[Key]) =>
      change({ [key]: value });

  const loadMoreMessage = async () => {
    if (store.get().refreshing || TUIStore.getData(StoreName.CHAT, 'isCompleted')) return;
    change({ refreshing: true, scrollToBottomDefault: false });
    try {
      await TUIChatService.getMessageList();
    } catch (error) {
      // The list asks again when the user scrolls on.
      console.warn('[chat] older messages not loaded', error);
    } finally {
      change({ refreshing: false });
    }
  };

  const store: Store<ChatContextValue> = createStore<ChatContextValue>({
    ...properties,
    // Read at once, so that the first picture already shows the messages in memory.
    currentConversation: TUIStore.getData(StoreName.CONV, 'currentConversation'),
    messageList: withoutDeleted(TUIStore.getData(StoreName.CHAT, 'messageList')),
    receivedNewMessage: false,
    refreshing: false,
    loadMoreMessage,
    scrollToBottomDefault: true,
    setScrollToBottomDefault: setter('scrollToBottomDefault'),
    hightedMessageID: '',
    setHightedMessageID: setter('hightedMessageID'),
    messageListRef: { current: null },
    setMessageListRef: setter('messageListRef'),
  });

  const onMessages = (messages: readonly MessageModel[]) => {
    const held = store.get().messageList;
    change({
      messageList: withoutDeleted(messages),
      receivedNewMessage: messages.length > held.length && messages[0]?.time === held[0]?.time,
    });
  };
  const onConversationID = (id: string) => {
    if (!id.startsWith(TYPES.CONV_GROUP)) return;
    TUIGroupService.switchGroup(id.slice(TYPES.CONV_GROUP.length)).catch((error: unknown) =>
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
        TUIStore.watch(StoreName.CHAT, { messageList: onMessages }),
      ];
      return () => ends.forEach((end) => end());
    },
  };
}
