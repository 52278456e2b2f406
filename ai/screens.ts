import type { Screens } from '@/foundation/navigation/routes';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';

/** The pages of this room, by their routes. */
export const aiScreens = {
  AiAssistant: lazyScreen(
    async () => (await import('./screen/AiAssistantScreen')).AiAssistantScreen,
  ),
  AiAssistantHistory: lazyScreen(
    async () => (await import('./history/AiAssistantHistoryScreen')).AiAssistantHistoryScreen,
  ),
} satisfies Screens;
