import type { Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';

/** The pages of this room, by their routes. */
export const aiScreens = {
  AiAssistant: whenOpened(
    async () => (await import('./screen/AiAssistantScreen')).AiAssistantScreen,
  ),
  AiAssistantHistory: whenOpened(
    async () => (await import('./history/AiAssistantHistoryScreen')).AiAssistantHistoryScreen,
  ),
} satisfies Screens;
