import type { ComponentType } from 'react';
import { ConversationListScreen } from './list/ConversationListScreen';

/** The screens of this room, by their routes. */
export const chatScreens: Record<string, ComponentType> = {
  ConversationList: ConversationListScreen,
};
