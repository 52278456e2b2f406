import type { Room } from '@/chat/room.types';
import { syncReceiveOption } from './receiveOption';
import { settingsScreens } from './screens';

export const settings: Room = {
  screens: settingsScreens,
  whileSignedIn: [syncReceiveOption],
};
