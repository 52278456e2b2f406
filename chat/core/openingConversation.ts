import { TUIConversationService } from '@/platform/im/engine';

let opening = '';

/** The conversation that is about to be the open one; a new one's profile is read first. */
export const openingConversationID = (): string => opening;

/** Makes it the chat engine's open conversation. */
export async function switchToConversation(conversationID: string): Promise<void> {
  opening = conversationID;
  try {
    await TUIConversationService.switchConversation(conversationID);
  } finally {
    if (opening === conversationID) opening = '';
  }
}
