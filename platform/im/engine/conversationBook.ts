import { StoreName } from '@/platform/im/constants';
import { compareConversations } from './conversationModel';
import type { Conversation, ChatConversation } from '@/platform/im/models/conversations';
import type { OwnEngineStore } from './store';

export type ConversationBook = ReturnType<typeof createConversationBook>;

/** The conversations by their ids, published as the sorted list. */
export function createConversationBook(
  store: OwnEngineStore,
  model: (conversation: Conversation) => ChatConversation,
  isOpenSeen: (conversation: Conversation) => boolean,
) {
  const byID = new Map<string, ChatConversation>();
  const drafts = new Map<string, string>();
  // Conversations that were read on screen, which the service must still be told.
  const toTell = new Set<string>();
  const currentID = () => store.getData(StoreName.CONV, 'currentConversationID');

  const adopted = new WeakMap<Conversation, ChatConversation>();
  const adopt = (conversation: Conversation): ChatConversation => {
    const { conversationID } = conversation;
    const known = byID.get(conversationID);
    const draftText = drafts.get(conversationID) ?? '';
    const isSeen = conversationID === currentID() && isOpenSeen(conversation);
    if (isSeen && conversation.unreadCount > 0) toTell.add(conversationID);
    const seen = isSeen ? { unreadCount: 0, groupAtInfoList: [] } : {};
    const next = model({ ...conversation, draftText, ...seen });
    const kept = known && JSON.stringify(known) === JSON.stringify(next) ? known : next;
    adopted.set(conversation, kept);
    return kept;
  };
  /** The list comes in pages and then as a whole: the same records need no second look. */
  const adoptAgain = (conversation: Conversation): ChatConversation => {
    const known = byID.get(conversation.conversationID);
    return known && adopted.get(conversation) === known ? known : adopt(conversation);
  };

  // Starts from the published order, which a few changes leave nearly sorted.
  const publish = () => {
    const shown = store.getData(StoreName.CONV, 'conversationList');
    const order = new Set([...shown.map((one) => one.conversationID), ...byID.keys()]);
    const list = [...order].flatMap((conversationID) => byID.get(conversationID) ?? []);
    store.set(StoreName.CONV, 'conversationList', list.sort(compareConversations));
    const open = byID.get(currentID());
    if (open && open !== store.getData(StoreName.CONV, 'currentConversation')) {
      store.set(StoreName.CONV, 'currentConversation', open);
    }
  };

  const put = (changed: readonly Conversation[]) => {
    const news = changed.flatMap((conversation) => {
      const next = adopt(conversation);
      if (byID.get(next.conversationID) === next) return [];
      byID.set(next.conversationID, next);
      return next;
    });
    if (news.length > 0) publish();
  };

  return {
    get: (conversationID: string) => byID.get(conversationID),
    put,
    replaceAll(all: readonly Conversation[]) {
      const models = all.map(adoptAgain);
      byID.clear();
      for (const one of models) byID.set(one.conversationID, one);
      store.set(StoreName.CONV, 'isConversationListRead', true);
      publish();
    },
    remove(conversationID: string) {
      drafts.delete(conversationID);
      if (byID.delete(conversationID)) publish();
    },
    setDraft(conversation: Conversation, draftText: string) {
      if (draftText) drafts.set(conversation.conversationID, draftText);
      else drafts.delete(conversation.conversationID);
      put([conversation]);
    },
    /** Whether the service must still hear that the open conversation has been read. */
    takeRead(): string | undefined {
      const open = byID.get(currentID());
      if (open) put([open]);
      return open && toTell.delete(open.conversationID) ? open.conversationID : undefined;
    },
    /** After a change of language the lines are worded anew. */
    refresh() {
      for (const [ID, conversation] of byID) byID.set(ID, model({ ...conversation }));
      publish();
    },
    clear() {
      byID.clear();
      drafts.clear();
      toTell.clear();
    },
  };
}
