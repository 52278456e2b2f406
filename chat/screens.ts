import { hasDeveloperPages } from '@/foundation/config/appConfig';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';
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
  ...(hasDeveloperPages() && {
    PlainChats: lazyScreen(async () => (await import('./plain/PlainChatsScreen')).PlainChatsScreen),
  }),
} satisfies Screens;
