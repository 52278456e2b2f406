import picture from '@/assets/composer/transfer.svg';
import type { ComposerTool } from '@/chat/composer/panels/tools.types';
import { isChatWalletToolsVisible } from '@/foundation/config/appConfig';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { peerOf } from '@/platform/im/conversationIds';

export const transferTool: ComposerTool = {
  name: 'transfer',
  place: 60,
  picture,
  label: 'assets.tokenTransfer',
  isFor: ({ conversationID, isGroup }) =>
    !isGroup && isChatWalletToolsVisible() && !isSystemImAccount(conversationID),
  use({ conversationID }) {
    const params = { peerUserId: peerOf(conversationID) };
    navigationRef.navigate('ChatOverlay', { screen: 'ChatTransferTokenPicker', params });
  },
};
