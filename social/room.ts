import type { Room } from '@/chat/room.types';
import { installFriendshipChatGreetingListener } from './contacts/friendshipChatGreetingListener';
import { ConversationCreate } from './newChat/ConversationCreate';
import { UserProfileModal } from './profile/UserProfileModal';
import { socialScreens } from './screens';

export const social: Room = {
  screens: socialScreens,
  whileSignedIn: [installFriendshipChatGreetingListener],
  layers: [ConversationCreate, UserProfileModal],
};
