import type { Screens } from '@/foundation/navigation/routes';
import { MergerMessageDetailScreen } from './forward/MergerMessageDetailScreen';
import { ConversationListScreen } from './list/ConversationListScreen';
import { ChatScreen } from './screen/ChatScreen';
import { ChatSearchScreen } from './search/ChatSearchScreen';

/** The pages of this room, by their routes. */
export const chatScreens = {
  ConversationList: ConversationListScreen,
  Chat: ChatScreen,
  ChatSearch: ChatSearchScreen,
  MergerMessageDetail: MergerMessageDetailScreen,
} satisfies Screens;
