import type { Room } from '@/chat/room.types';
import { taskScreens } from './screens';

export const tasks: Room = { screens: taskScreens };
