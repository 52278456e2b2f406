import type { Screens } from '@/foundation/navigation/routes';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';

/** The pages of this room, by their routes. */
export const walletScreens = {
  MyWallet: lazyScreen(async () => (await import('./home/MyWalletScreen')).MyWalletScreen),
  TokenDetail: lazyScreen(async () => (await import('./home/TokenDetailScreen')).TokenDetailScreen),
  WalletTransactionHistory: lazyScreen(
    async () =>
      (await import('./home/WalletTransactionHistoryScreen')).WalletTransactionHistoryScreen,
  ),
  MyAssets: lazyScreen(async () => (await import('./collectibles/MyAssetsScreen')).MyAssetsScreen),
  NftDetail: lazyScreen(
    async () => (await import('./collectibles/NftDetailScreen')).NftDetailScreen,
  ),
  TokenReceive: lazyScreen(
    async () => (await import('./paying/TokenReceiveScreen')).TokenReceiveScreen,
  ),
  WalletSendTokenPicker: lazyScreen(
    async () => (await import('./paying/WalletSendTokenPickerScreen')).WalletSendTokenPickerScreen,
  ),
  ChatTransferTokenPicker: lazyScreen(
    async () =>
      (await import('./paying/ChatTransferTokenPickerScreen')).ChatTransferTokenPickerScreen,
  ),
  TransferFriendPicker: lazyScreen(
    async () => (await import('./paying/TransferFriendPickerScreen')).TransferFriendPickerScreen,
  ),
  WalletMore: lazyScreen(async () => (await import('./manage/WalletMoreScreen')).WalletMoreScreen),
  WalletHiddenTokens: lazyScreen(
    async () => (await import('./manage/WalletHiddenTokensScreen')).WalletHiddenTokensScreen,
  ),
  WalletTokenManage: lazyScreen(
    async () => (await import('./manage/WalletTokenManageScreen')).WalletTokenManageScreen,
  ),
  WalletNetworkPicker: lazyScreen(
    async () => (await import('./manage/WalletNetworkPickerScreen')).WalletNetworkPickerScreen,
  ),
  WalletImportCustomNetwork: lazyScreen(
    async () =>
      (await import('./manage/WalletImportCustomNetworkScreen')).WalletImportCustomNetworkScreen,
  ),
} satisfies Screens;
