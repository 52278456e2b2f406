import type { Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';

/** The pages of this room, by their routes. */
export const walletScreens = {
  MyWallet: whenOpened(async () => (await import('./home/MyWalletScreen')).MyWalletScreen),
  TokenDetail: whenOpened(async () => (await import('./home/TokenDetailScreen')).TokenDetailScreen),
  WalletTransactionHistory: whenOpened(
    async () =>
      (await import('./home/WalletTransactionHistoryScreen')).WalletTransactionHistoryScreen,
  ),
  MyAssets: whenOpened(async () => (await import('./collectibles/MyAssetsScreen')).MyAssetsScreen),
  NftDetail: whenOpened(
    async () => (await import('./collectibles/NftDetailScreen')).NftDetailScreen,
  ),
  TokenReceive: whenOpened(
    async () => (await import('./paying/TokenReceiveScreen')).TokenReceiveScreen,
  ),
  WalletSendTokenPicker: whenOpened(
    async () => (await import('./paying/WalletSendTokenPickerScreen')).WalletSendTokenPickerScreen,
  ),
  ChatTransferTokenPicker: whenOpened(
    async () =>
      (await import('./paying/ChatTransferTokenPickerScreen')).ChatTransferTokenPickerScreen,
  ),
  TransferFriendPicker: whenOpened(
    async () => (await import('./paying/TransferFriendPickerScreen')).TransferFriendPickerScreen,
  ),
  WalletMore: whenOpened(async () => (await import('./manage/WalletMoreScreen')).WalletMoreScreen),
  WalletHiddenTokens: whenOpened(
    async () => (await import('./manage/WalletHiddenTokensScreen')).WalletHiddenTokensScreen,
  ),
  WalletTokenManage: whenOpened(
    async () => (await import('./manage/WalletTokenManageScreen')).WalletTokenManageScreen,
  ),
  WalletNetworkPicker: whenOpened(
    async () => (await import('./manage/WalletNetworkPickerScreen')).WalletNetworkPickerScreen,
  ),
  WalletImportCustomNetwork: whenOpened(
    async () =>
      (await import('./manage/WalletImportCustomNetworkScreen')).WalletImportCustomNetworkScreen,
  ),
} satisfies Screens;
