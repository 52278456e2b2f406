import type { ComponentType } from 'react';
import { ConversationListScreen } from './list/ConversationListScreen';
import { ChatScreen } from './screen/ChatScreen';

/** The screens of this room, by their routes. */
export const chatScreens: Record<string, ComponentType> = {
  ConversationList: ConversationListScreen,
  Chat: ChatScreen,
};
