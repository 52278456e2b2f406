/*
 * Describes the red packet button of the chat composer: where it is offered and what a tap does,
 * which is to open the sending screen for the current conversation.
 */
import picture from '@/assets/composer/redpacket.svg';
import type { ComposerTool } from '@/chat/composer/panels/tools.types';
import { isChatWalletToolsVisible } from '@/foundation/config/appConfig';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { peerOf } from '@/platform/im/conversationIds';

export const redpacketTool: ComposerTool = {
  name: 'redpacket',
  place: 50,
  picture,
  label: 'assets.redpacket.sendTitle',
  isFor: ({ conversationID }) => isChatWalletToolsVisible() && !isSystemImAccount(conversationID),
  use({ conversationID, isGroup }) {
    const chatId = peerOf(conversationID);
    const params = { chatId, chatType: isGroup ? ('group' as const) : ('c2c' as const) };
    // Goes through the shared ref, since a plain object has no hook to get navigation from.
    navigationRef.navigate('ChatOverlay', { screen: 'ChatRedPacketTokenPicker', params });
  },
};
