import type { ComponentType } from 'react';
import { ConversationListScreen } from './list/ConversationListScreen';
import { ChatScreen } from './screen/ChatScreen';
import { ChatSettingScreen } from './settings/ChatSettingScreen';
import { GroupAnnouncementDetailScreen } from './settings/GroupAnnouncementDetailScreen';
import { InviteToGroupScreen } from './settings/InviteToGroupScreen';

/** The screens of this room, by their routes. */
// Each screen's own type says which parameters its route gives it.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export const chatScreens: Record<string, ComponentType<any>> = {
  ConversationList: ConversationListScreen,
  Chat: ChatScreen,
  ChatSetting: ChatSettingScreen,
  InviteToGroup: InviteToGroupScreen,
  GroupAnnouncementDetail: GroupAnnouncementDetailScreen,
};
