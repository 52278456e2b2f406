import type { Room } from './room.types';
import { chatScreens } from './screens';

export const chat: Room = {
  screens: chatScreens,
  atSignOut: {
    push: async () => (await import('./session/pushRegistration')).unregisterTencentPush,
    im: async () => (await import('./session/imSession')).logoutTencentIM,
  },
};
