import type { Room } from '@/chat/room.types';
import { aiScreens } from './screens';

export const ai: Room = {
  screens: aiScreens,
  atSignOut: {
    aiAssistant: async () => {
      const { assistantOfAccount } = await import('./session/assistant');
      return () => assistantOfAccount()?.end();
    },
  },
};
