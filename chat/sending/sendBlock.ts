import { readCurrentConversationID } from '@/chat/history/currentConversation';
import {
  subscribeIMReadyOrReconnect,
  waitForIMChat,
  hearChat,
} from '@/foundation/chat/chatService';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { EVENT, StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { resolveConversationSendBlockReason } from './sendChecks';
import {
  chatSendGuardNotice,
  clearChatSendGuardNotice,
  showChatSendGuardNotice,
} from './sendGuardNotice';

const CHAT_PATIENCE_MS = 5000;
const newestLook = latestOnly();

/** Looks whether anything can be sent in the open conversation, before the user has written it. */
export async function lookAtSendBlock(): Promise<void> {
  const isNewest = newestLook.begin();
  const conversationID = readCurrentConversationID();
  if (!conversationID) return;
  const chat = await waitForIMChat(CHAT_PATIENCE_MS);
  const reason = await resolveConversationSendBlockReason(chat, conversationID);
  if (!isNewest() || readCurrentConversationID() !== conversationID) return;
  const shown = chatSendGuardNotice.get();
  if (!reason) clearChatSendGuardNotice(conversationID);
  else if (shown?.conversationID !== conversationID || shown.reason !== reason) {
    showChatSendGuardNotice(reason, conversationID);
  }
}

/** What was sent has been taken, whatever a look that is still under way will say. */
export function disproveSendBlock(conversationID: string): void {
  newestLook.cancel();
  clearChatSendGuardNotice(conversationID);
}

/** Looks again whenever the answer may have changed: another chat, other friends or groups, a line again. */
export function followSendBlock(): () => void {
  const look = () => void lookAtSendBlock();
  let listed = '';
  const ends = [
    TUIStore.watch(StoreName.CONV, {
      currentConversationID: look,
      // A group that is left or disbanded while it is open goes from the list first.
      conversationList(list) {
        const id = readCurrentConversationID();
        const isListed = list.some(({ conversationID }) => conversationID === id);
        if (isListed !== (listed === id)) look();
        listed = isListed ? id : '';
      },
    }),
    subscribeIMReadyOrReconnect(look),
    hearChat({ [EVENT.FRIEND_LIST_UPDATED]: look, [EVENT.GROUP_LIST_UPDATED]: look }),
  ];
  return () => ends.forEach((end) => end());
}
