import { readCurrentConversationID } from '@/chat/history/currentConversation';
import {
  subscribeIMReadyOrReconnect,
  waitForIMChat,
  listenToChat,
} from '@/foundation/chat/chatClient';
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
export async function checkSendBlock(): Promise<void> {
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

/** A sent message proves that sending works there, whatever a running check will say. */
export function clearSendBlock(conversationID: string): void {
  if (readCurrentConversationID() === conversationID) newestLook.cancel();
  clearChatSendGuardNotice(conversationID);
}

/** Checks again whenever the answer may have changed: another chat, other friends or groups, a new connection. */
export function watchSendBlock(): () => void {
  const check = () => void checkSendBlock();
  let known = '';
  const ends = [
    TUIStore.watch(StoreName.CONV, {
      currentConversationID: check,
      // A group that ends while it is open says so in the list, or goes from it.
      conversationList(list) {
        const id = readCurrentConversationID();
        const open = list.find(({ conversationID }) => conversationID === id);
        const standing = open ? `${id} ${open.ending}` : '';
        if (standing !== known) check();
        known = standing;
      },
    }),
    subscribeIMReadyOrReconnect(check),
    listenToChat({ [EVENT.FRIEND_LIST_UPDATED]: check, [EVENT.GROUP_LIST_UPDATED]: check }),
  ];
  return () => ends.forEach((end) => end());
}
