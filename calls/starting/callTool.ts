import picture from '@/assets/composer/phone.svg';
import type { ComposerTool } from '@/chat/composer/panels/tools.types';
import { isVoiceCallEntryVisible } from '@/foundation/config/appConfig';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { peerOf } from '@/platform/im/conversationIds';
import { openCallPicker } from './CallPicker';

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
  // Only friends can be called from a chat. Until they are read, everybody may be one.
  isFor: ({ conversationID, isGroup }, friends) =>
    !isGroup &&
    isVoiceCallEntryVisible() &&
    !isSystemImAccount(conversationID) &&
    (!friends || friends.some(({ userID }) => userID === peerOf(conversationID))),
  use: ({ conversationID }) =>
    openCallPicker({ userID: peerOf(conversationID), name: nameOf(conversationID) }),
};
