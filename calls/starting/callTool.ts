import picture from '@/assets/composer/phone.svg';
import type { ComposerTool } from '@/chat/composer/panels/tools.types';
import { isVoiceCallEntryVisible } from '@/foundation/config/appConfig';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { peerOf } from '@/platform/im/conversationIds';
import { openCallPicker } from './CallPicker';

/** Only friends can be called from a chat. Until they are read, everybody may be one. */
function mayBeFriend(userID: string): boolean {
  const friends = TUIStore.getData(StoreName.FRIEND, 'friendList');
  const areKnown = TUIStore.getData(StoreName.FRIEND, 'isFriendListRead');
  return !areKnown || friends.some((friend) => friend.userID === userID);
}

function nameOf(conversationID: string): string {
  const conversations = TUIStore.getData(StoreName.CONV, 'conversationList');
  const found = conversations.find((one) => one.conversationID === conversationID);
  return found?.getShowName() ?? '';
}

export const callTool: ComposerTool = {
  name: 'call',
  place: 30,
  picture,
  label: 'userProfile.call',
  isFor: ({ conversationID, isGroup }) =>
    !isGroup &&
    isVoiceCallEntryVisible() &&
    !isSystemImAccount(conversationID) &&
    mayBeFriend(peerOf(conversationID)),
  use: ({ conversationID }) =>
    openCallPicker({ userID: peerOf(conversationID), name: nameOf(conversationID) }),
};
