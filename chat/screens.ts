import type { Screens } from '@/foundation/navigation/routes';
import { ConversationListScreen } from './list/ConversationListScreen';
import { ChatScreen } from './screen/ChatScreen';

/** The pages of this room, by their routes. */
export const chatScreens = {
  ConversationList: ConversationListScreen,
  Chat: ChatScreen,
} satisfies Screens;
