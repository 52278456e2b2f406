import picture from '@/assets/composer/transfer.svg';
import type { ComposerTool } from '@/chat/composer/panels/tools.types';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';

const peerIn = (conversationID: string) => conversationID.replace(/^C2C/, '').trim();

export const transferTool: ComposerTool = {
  name: 'transfer',
  place: 60,
  picture,
  label: 'assets.tokenTransfer',
  isFor: ({ conversationID, isGroup }) => !isGroup && !isSystemImAccount(peerIn(conversationID)),
  use({ conversationID }) {
    const params = { peerUserId: peerIn(conversationID) };
    navigationRef.navigate('ChatOverlay', { screen: 'ChatTransferTokenPicker', params });
  },
};
