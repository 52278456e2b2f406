import type { Room } from '@/chat/room.types';
import { ConversationCreate } from './newChat/ConversationCreate';
import { ProfileLayer } from './profile/ProfileLayer';
import { socialScreens } from './screens';

export const social: Room = {
  screens: socialScreens,
  layers: [ConversationCreate, ProfileLayer],
};
