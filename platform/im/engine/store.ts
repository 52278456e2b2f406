/*
 * Holds the engine's state in one object and tells watchers about written keys. `update` lets the
 * intake turn raw records into models first, while `set` takes finished values. Both go through
 * `together`, which writes first and then works off one queue of news in the order of writing. So
 * `getData` may already return a later value than the one a watcher is being handed.
 */
import { StoreName } from '@/platform/im/constants';
import type { EngineStore, EngineStoreName, EngineStores, StoreWatchers } from './engine.types';
import type { Conversation, ChatConversation } from '@/platform/im/models/conversations';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { IMMessage } from '@/platform/im/models/messages';

/** Turns records that others write into models. */
export interface StoreIntake {
  messages(records: readonly IMMessage[]): ChatMessage[];
  conversation(record: Conversation): ChatConversation;
  messageByID(ID: string): ChatMessage | undefined;
  message(record: IMMessage): ChatMessage;
}

export interface OwnEngineStore extends EngineStore {
  /** Publishes what is a finished value already. */
  set<S extends EngineStoreName, K extends keyof EngineStores[S]>(
    store: S,
    key: K,
    value: EngineStores[S][K],
  ): void;
  /** Everything written inside is in place before anybody hears of it. */
  together(write: () => void): void;
  /** Back to the state before any login. */
  reset(): void;
}

/**
 * `reset` walks the keys of this object, so one left out here would keep its value; undefined ones
 * must be listed too. Each call makes new arrays.
 */
const initial = (): EngineStores => ({
  [StoreName.CONV]: {
    currentConversationID: '',
    currentConversation: undefined,
    seenConversationID: '',
    conversationList: [],
    isConversationListRead: false,
  },
  [StoreName.CHAT]: {
    messageList: [],
    isCompleted: false,
    historyCursor: '',
  },
  [StoreName.GRP]: {
    currentGroupID: '',
    currentGroup: undefined,
    currentGroupMemberList: [],
    isCompleted: false,
  },
  [StoreName.USER]: { userProfile: undefined },
  [StoreName.FRIEND]: {
    friendList: [],
    isFriendListRead: false,
    friendApplicationList: [],
    friendApplicationUnreadCount: 0,
    blacklist: [],
  },
  [StoreName.CUSTOM]: { localImageAndVideoInfo: undefined },
});

type Watcher = (value: unknown) => void;

export function createEngineStore(intake: StoreIntake): OwnEngineStore {
  const data = initial();
  const watchers = new Map<string, Watcher[]>();
  const news: { name: string; value: unknown }[] = [];
  let isTelling = false;

  const watchersOf = (name: string) => watchers.get(name) ?? [];
  const call = (watcher: Watcher, value: unknown) => {
    try {
      watcher(value);
    } catch (error) {
      // The other watchers are still called. The error is thrown afterwards, so that it is reported.
      queueMicrotask(() => {
        throw error;
      });
    }
  };
  // A watcher may write in its turn: everybody hears the first change before the second.
  const together = (write: () => void) => {
    // A nested call only writes: its news joins the queue that the outermost call works through.
    if (isTelling) return write();
    isTelling = true;
    write();
    for (let item = news.shift(); item; item = news.shift()) {
      for (const watcher of watchersOf(item.name)) {
        // The loop runs over the list as it was when this item's turn came, so a watcher that an
        // earlier one has just ended is still in it.
        if (watchersOf(item.name).includes(watcher)) call(watcher, item.value);
      }
    }
    isTelling = false;
  };

  const set: OwnEngineStore['set'] = (store, key, value) => {
    together(() => {
      data[store][key] = value;
      // The value travels with its news: writing 1 and then 2 to a key inside one `together` tells
      // both, 1 first, though the store holds 2 by then.
      news.push({ name: `${store}.${String(key)}`, value });
    });
  };
  // The store is part of the name because `isCompleted` exists in two of them. Keys without a
  // watcher are skipped.
  const entries = <S extends EngineStoreName>(store: S, wanted: StoreWatchers<S>) =>
    (Object.keys(wanted) as (keyof EngineStores[S])[]).flatMap((key) => {
      const watcher = wanted[key] as Watcher | undefined;
      return watcher ? [{ key, name: `${store}.${String(key)}`, watcher }] : [];
    });
  const unwatch: EngineStore['unwatch'] = (store, wanted) => {
    for (const { name, watcher } of entries(store, wanted)) {
      // The same function may watch twice; one `unwatch` ends one of the two.
      const at = watchersOf(name).lastIndexOf(watcher);
      // `filter` makes a new list, as `together` may be looping over the old one.
      if (at >= 0)
        watchers.set(
          name,
          watchersOf(name).filter((_, index) => index !== at),
        );
    }
  };

  return {
    set,
    together,
    getData: (store, key) => data[store][key],
    update(store, key, value) {
      // The key decides the type, which the compiler can't follow through a generic.
      let finished: unknown = value;
      // An undefined conversation skips the intake and is stored as it is.
      if (store === StoreName.CHAT && key === 'messageList') {
        finished = intake.messages(finished as readonly IMMessage[]);
      } else if (store === StoreName.CONV && key === 'currentConversation' && finished) {
        finished = intake.conversation(finished as Conversation);
      }
      set(store, key, finished as EngineStores[typeof store][typeof key]);
    },
    watch(store, wanted) {
      for (const { key, name, watcher } of entries(store, wanted)) {
        watchers.set(name, [...watchersOf(name), watcher]);
        // A new watcher hears the present value before `watch` returns.
        call(watcher, data[store][key]);
      }
      return () => unwatch(store, wanted);
    },
    unwatch,
    getMessageModel: intake.messageByID,
    modelOf: intake.message,
    conversationOf: intake.conversation,
    getConversationModel: (conversationID) =>
      data[StoreName.CONV].conversationList.find((one) => one.conversationID === conversationID),
    reset() {
      const empty = initial();
      // Every key is told, even one that did not change, but only after all of them are back.
      together(() => {
        for (const store of Object.values(StoreName)) {
          for (const key of Object.keys(empty[store]) as never[]) {
            set(store, key, empty[store][key]);
          }
        }
      });
    },
  };
}
