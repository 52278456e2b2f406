import { openConversation } from '@/chat/list/conversationActions';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { errorReason } from '@/foundation/errors/errorReason';
import { t } from '@/foundation/i18n/texts';
import { whileOnPage } from '@/foundation/navigation/whileOnPage';
import { SYSTEM_IM_USER_ID } from '@/foundation/ui/people/systemAccount';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TUIConversationService, TUIStore } from '@/platform/im/engine';

/** Looks for the conversation without opening it, as an open chat counts as read. */
async function hasConversation(conversationID: string): Promise<boolean> {
  if (TUIStore.getConversationModel(conversationID)) return true;
  try {
    await TUIConversationService.getConversationProfile(conversationID);
    return true;
  } catch (error) {
    if (errorReason(error) === 'refused') return false;
    throw error;
  }
}

/** Opens the chat in which Vorna itself writes, once it has written anything. */
export async function openSystemMessages(): Promise<void> {
  const isThere = whileOnPage();
  const conversationID = buildChatConversationID(SYSTEM_IM_USER_ID, 'c2c');
  const isFound = await hasConversation(conversationID);
  if (!isThere()) return;
  if (isFound) openConversation(conversationID);
  else showToast({ type: 'info', text1: t('discover.noSystem') });
}
