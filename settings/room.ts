import type { Room } from '@/chat/room.types';
import { keepReceiveOption } from './receiveOption';
import { settingsScreens } from './screens';

export const settings: Room = {
  screens: settingsScreens,
  whileSignedIn: [keepReceiveOption],
};
