import type { Room } from '@/chat/room.types';
import { settingsScreens } from './screens';

export const settings: Room = { screens: settingsScreens };
