import { retainedBy } from '@/chat/list/retention';
import { showKeptMessages } from '@/chat/history/keptMessages';
import { myId } from '@/foundation/session/perAccount';
import { TUIConversationService } from '@/platform/im/engine';

let opening = '';

/** The conversation that is about to be the open one; a new one's profile is read first. */
export const openingConversationID = (): string => opening;

/** Makes it the chat engine's open conversation. */
export async function switchToConversation(conversationID: string): Promise<void> {
  opening = conversationID;
  try {
    showKeptMessages(conversationID);
    const kept = retainedBy(myId() ?? '').get(conversationID);
    await TUIConversationService.switchConversation(conversationID, kept);
  } finally {
    if (opening === conversationID) opening = '';
  }
}
