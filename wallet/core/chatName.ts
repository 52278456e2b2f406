import { TUIStore } from '@/platform/im/engine';

/** What its list calls a chat: a friend by their name; undefined for one that isn't there. */
export const chatName = (conversationID: string): string | undefined =>
  TUIStore.getConversationModel(conversationID)?.getShowName() || undefined;
