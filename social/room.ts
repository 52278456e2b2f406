import type { Room } from '@/chat/room.types';
import { loadCapture } from '@/platform/device/captureView';
import { installFriendshipChatGreetingListener } from './contacts/friendshipChatGreetingListener';
import { ConversationCreate } from './newChat/ConversationCreate';
import { UserProfileModal } from './profile/UserProfileModal';
import { loadCities } from './regions/regionData';
import { socialScreens } from './screens';

export const social: Room = {
  screens: socialScreens,
  lateParts: [loadCities, loadCapture],
  whileSignedIn: [installFriendshipChatGreetingListener],
  layers: [ConversationCreate, UserProfileModal],
};
