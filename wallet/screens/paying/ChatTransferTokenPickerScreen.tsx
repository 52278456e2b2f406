import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import type { ChatPaymentToken } from '@/foundation/api/wallet/tokens';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { TUIStore } from '@/platform/im/engine';
import { payeeWalletsQuery } from '@/wallet/core/walletsOf';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { useTokenRows } from '@/wallet/screens/tokens/useTokenRows';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { PaymentTokenList } from './PaymentTokenList';
import { TokenTransferDialog } from './TokenTransferDialog';

/** Pays the other person of a chat: first chooses the token, then the amount. */
export function ChatTransferTokenPickerScreen({ route }: ScreenProps<'ChatTransferTokenPicker'>) {
  const { peerUserId } = route.params;
  const t = useTexts();
  const navigation = useNavigation();
  const peer = useQuery(payeeWalletsQuery(peerUserId));
  // Begun now, so that a slow line doesn't first bring the receiver's wallet and then the tokens.
  useTokenRows(useActiveWallet()?.walletAddress, null);
  const [token, setToken] = useState<ChatPaymentToken | null>(null);
  const peerWalletAddress = peer.data?.[0];
  const chat = TUIStore.getConversationModel(buildChatConversationID(peerUserId, 'c2c'));
  return (
    <ListPage title={t('assets.chatTransferPickToken')}>
      {peerWalletAddress && !peer.error ? (
        <PaymentTokenList onChoose={setToken} />
      ) : (
        <Loaded
          query={peer}
          failed="assets.loadFailed"
          empty={
            <EmptyState
              icon="wallet-outline"
              title={t('assets.transferPeerNoWallet')}
              subtitle={t('assets.transferPeerNoWalletHint')}
            />
          }
        />
      )}
      <TokenTransferDialog
        context={
          token && peerWalletAddress
            ? {
                peerUserId,
                peerDisplayName: chat?.getShowName() ?? peerUserId,
                peerAvatar: chat?.getAvatar(),
                peerWalletAddress,
                token,
              }
            : null
        }
        onClose={() => setToken(null)}
        onSent={() => navigation.goBack()}
      />
    </ListPage>
  );
}
