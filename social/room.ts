import type { Room } from '@/chat/room.types';
import { greetNewFriends } from './contacts/greetNewFriends';
import { ConversationCreate } from './newChat/ConversationCreate';
import { ProfileLayer } from './profile/ProfileLayer';
import { socialScreens } from './screens';

export const social: Room = {
  screens: socialScreens,
  whileSignedIn: [greetNewFriends],
  layers: [ConversationCreate, ProfileLayer],
};
