import { createAccountStore } from '@/foundation/session/perAccount';

/** Why nothing can be sent in a conversation. */
export type ChatSendBlockReason =
  'not-friend' | 'friend-check-failed' | 'group-dissolved' | 'not-in-group' | 'group-check-failed';

export interface ChatSendGuardNotice {
  id: number;
  reason: ChatSendBlockReason;
  /** The notice shows only there. */
  conversationID: string;
}

export const chatSendGuardNotice = createAccountStore<ChatSendGuardNotice | null>(null);

let lastId = 0;

export function showChatSendGuardNotice(reason: ChatSendBlockReason, conversationID: string): void {
  lastId += 1;
  chatSendGuardNotice.set({ id: lastId, reason, conversationID });
}

/** Takes the notice away; with an id only that conversation's. */
export function clearChatSendGuardNotice(conversationID?: string): void {
  chatSendGuardNotice.set((notice) =>
    conversationID && notice?.conversationID !== conversationID ? notice : null,
  );
}
