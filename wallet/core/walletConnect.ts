import { WalletError } from './walletError';
import { walletKit } from '@/platform/wallets/walletKit';

/** Binance Wallet in the public registry of wallets. */
export const BINANCE_WALLET_CONNECT_ID =
  '8a0ee50d1f22f6651afcae7eb4253e52a3310b90af5daef78a8c4929a9bb99d4';

export interface ConnectedWallet {
  walletAddress: string;
  signMessage(text: string): Promise<string>;
}

/** Connects a wallet by a session of its own; fails with "User rejected" when the user gives up. */
export async function connectWalletConnect(walletId?: string): Promise<ConnectedWallet> {
  if (!walletKit) throw new WalletError('sessionUnavailable');
  return walletKit.connect(walletId);
}
